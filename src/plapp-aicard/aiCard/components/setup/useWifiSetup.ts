import type { Step } from './ConnectStep.vue'
import type { Result, Wifi } from '@/pl-base/badge'
import { computed, ref } from 'vue'
import { fetchUpdateDeviceInitStatusApi } from '@/api/device'
import { confirm } from '@/components/popup/confirm'
import { emit } from '@/kit/events'
import { toast } from '@/kit/feedback'
import { usePageShown } from '@/kit/pages'
import { closeBLE, deviceInit, getRecordStatus, getWifiStatus, isDone, restartCard, setBleEntity, setWifiList, withBadgeLock } from '@/pl-base/badge'
import { getUserInfoSync } from '@/pl-base/utils/storage'
import { refreshDeviceList } from '@/utils/eventNames'
import { sleep } from '@/utils/pace'

/** In ms: how long a badge needs to restart, and how long the app waits before it asks whether the badge has joined. */
const RESTART = 10000
const PAUSE = 2000
const CHECKS = 15
const ATTEMPTS = 10

interface Options {
  deviceNo: string
  /** The title of the last step while this step runs. */
  waiting: string
  /** The title of the last step if the first try fails. */
  failure?: string
  /** Called when the badge has joined the network. */
  joined: (ssid: string) => unknown
}

/**
 * Connects a badge to a Wi-Fi: sends it the networks, restarts it and waits until it has joined one. Only one run at a time.
 * The run continues after the user has left the page: otherwise the badge would store a network that it never joins.
 */
export function useWifiSetup({ deviceNo, waiting, failure = 'WIFI密码验证错误', joined }: Options) {
  const isShown = usePageShown()
  const current = ref(0)
  const running = ref(false)
  const failed = ref(false)
  /** The badge could not be reached again after its restart. */
  const isUnreachable = ref(false)
  const isRetry = ref(false)
  let networks: Wifi[] = []

  const steps = computed<Step[]>(() => [
    { title: '手机已连接到设备', activeTitle: '正在连接工牌', failTitle: '蓝牙已断开，请确保工牌、手机蓝牙开启' },
    { title: '发送WIFI帐号密码至工牌设备', activeTitle: '正在发送WIFI帐号密码至工牌设备', activatedTitle: '已发送WIFI帐号密码至工牌设备', failTitle: '发送WIFI帐号密码至工牌设备失败' },
    { title: '设备重启', activeTitle: '设备重启中', activatedTitle: '设备已重启', failTitle: '设备重启失败' },
    { title: '设备初始化', activeTitle: waiting, ...isUnreachable.value
      ? { failTitle: '请确保工牌、手机蓝牙开启' }
      : { failTitle: isRetry.value ? 'WIFI密码验证错误' : failure, desc: '请点击下方按钮重新选择WIFI', descOnlyFail: true } },
  ])

  /** Shows the badge's reason for a failure, if the user is still on the page. */
  function checkResult(result: Result): boolean {
    if (!isDone(result) && isShown.value)
      toast({ title: result.msg, duration: 3000 })
    return isDone(result)
  }

  async function connect(attempts = 1): Promise<boolean> {
    await setBleEntity('minglue')
    let result = await deviceInit(deviceNo)
    for (let attempt = 1; attempt < attempts && !isDone(result); attempt++) {
      await sleep(PAUSE / 2)
      result = await deviceInit(deviceNo)
    }
    return checkResult(result)
  }

  async function confirmRestart(): Promise<boolean> {
    const status = await getRecordStatus()
    const isRecording = isDone(status) && status.data === 1
    return !isRecording || confirm({ title: '下发配置', text: '当前设备正在录音，是否继续？', confirmText: '确定' })
  }

  async function restart(): Promise<boolean> {
    const isRestarting = await confirmRestart() && isDone(await restartCard())
    if (isRestarting)
      await sleep(RESTART)
    return isRestarting
  }

  /** The app can't check the password itself: it was right if the badge joins the network. */
  async function waitUntilJoined(): Promise<boolean> {
    for (let check = 0; check < CHECKS; check++) {
      isUnreachable.value = !await connect(ATTEMPTS)
      if (isUnreachable.value)
        return false
      await sleep(PAUSE)
      const { data } = await getWifiStatus()
      if (data.connect === 1)
        return true
    }
    return false
  }

  const stepActions = [
    connect,
    async () => checkResult(await setWifiList(networks)),
    restart,
    waitUntilJoined,
  ]

  async function run(): Promise<void> {
    if (running.value)
      return
    const { id } = getUserInfoSync()
    running.value = true
    failed.value = isUnreachable.value = false
    current.value = 0
    await withBadgeLock(async () => {
      while (current.value < stepActions.length && await stepActions[current.value]!())
        current.value++
      await closeBLE()
    })
    running.value = false
    failed.value = current.value < stepActions.length
    if (failed.value || id !== getUserInfoSync().id)
      return
    joined(networks.at(-1)!.ssid)
    await fetchUpdateDeviceInitStatusApi({ deviceNo, initStatus: 1 }).catch(() => {})
    emit(refreshDeviceList)
  }

  function send(list: { name: string, password: string }[]): Promise<void> {
    networks = list.map(({ name, password }) => ({ ssid: name, key: password }))
    isRetry.value = false
    return run()
  }

  function retry(): Promise<void> {
    isRetry.value = true
    return run()
  }

  return { steps, current, running, failed, send, retry }
}
