import type { Call, Envelope } from '@/api/endpoint'
import { beforeEach, expect, it, vi } from 'vitest'
import { DAY } from '@/utils/date'
import { personOf } from '../../../server/account/people'
import { findMe, openSession } from '../../../server/account/sessions'
import { answerRequest } from '../../../server/core/http'
import { badgeWornBy } from '../../../server/reception/badges'
import { beginReception, markEnded, receptions, runningReceptionOf, sendBadgeCommand } from '../../../server/reception/receptions'
import '../../../server/index'

/** The tests run the app, the back end and a simulated badge of each kind, with a clock of their own. */

const ANSWER = 100
/** The users of these tests, by the way in which the app controls their badges. */
const wearers = {
  ble: { userId: '102', tenantId: '301', estateId: '501' },
  wifiBle: { userId: '101', tenantId: '301', estateId: '501' },
  wifi: { userId: '101', tenantId: '302', estateId: '504' },
}
const kinds = Object.keys(wearers) as (keyof typeof wearers)[]
let me = wearers.ble
let token = ''

vi.useFakeTimers({ now: Date.now() })
vi.stubGlobal('localStorage', Object.create({
  setItem(this: Record<string, string>, key: string, text: string) { this[key] = text },
  removeItem(this: Record<string, string>, key: string) { delete this[key] },
}))
for (const level of ['debug', 'warn'] as const)
  vi.spyOn(console, level).mockImplementation(() => {})
const { simulatedRadio } = await import('@/pl-base/badge/simulated/radio')

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

/** The answers to requests whose address contains this text are lost. */
let lost = ''
/** If set, the server's answer about the running reception, whether it is true or not. */
let told: Envelope | undefined
/** The additional time until the server answers whether a reception runs, in ms. */
let delay = 0
const urls: string[] = []

async function ask({ method, url, input }: Call): Promise<Envelope> {
  urls.push(url)
  const late = url.includes('visit-audio-running') ? delay : 0
  await pause(ANSWER / 2)
  const text = await new Promise<string>(resolve => answerRequest(
    { method, url, headers: { 'x-auth-token': token } } as never,
    { writeHead: () => {}, end: resolve } as never,
    new URL(`${url}?${new URLSearchParams(input as Record<string, string>)}`, 'http://local'),
  ))
  await pause(ANSWER / 2 + late)
  if (told && url.includes('visit-audio-running'))
    return told
  return lost && url.includes(lost) ? { code: '-98', data: null } : JSON.parse(text)
}
const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

let kill = () => {}
/** Restarts the app: everything that was running ends, but the stored data are kept. */
async function launch() {
  kill()
  let runs = true
  kill = () => runs = false
  vi.resetModules()
  vi.doMock('@/pl-base/badge/simulated/radio', () => ({ simulatedRadio }))
  const alive = async <T>(work: Promise<T>) => {
    const result = await work
    return runs ? result : new Promise<T>(() => {})
  }
  const { setSender } = await import('@/api/endpoint')
  setSender(call => runs ? alive(ask(call)) : new Promise(() => {}))
  const { openAppStorage, setEstateInfoSync, setLoginInfoSync, setRoleInfoSync } = await import('@/pl-base/utils/storage')
  await openAppStorage()
  setLoginInfoSync({ userinfo: { id: me.userId } } as never)
  setEstateInfoSync({ id: me.estateId })
  setRoleInfoSync({ estateRole: { roleCode: 'consultant' } } as never)
  const { readBadgeRights } = await import('@/pl-base/session/badgeRights')
  const [badge, reception] = await Promise.all([import('@/pl-base/badge'), import('./')])
  readBadgeRights()
  await pass(1)
  return { ...reception, badge }
}
type App = Awaited<ReturnType<typeof launch>>

async function open(app: App) {
  app.watchBadge()
  await pass(5)
}

/** Whether a reception runs, as the app, the server and the badge see it. Over Wi-Fi the badge does what the server says. */
async function runsFor({ badgeState, badge }: App) {
  const status = badgeState.connection === 'bluetooth' ? badge.getRecordStatus() : undefined
  await pass(1)
  const server = runningReceptionOf(me) !== undefined
  return { app: badgeState.reception.phase === 'receiving', server, badge: status ? (await status).data === 1 : server }
}
const all = (runs: boolean) => ({ app: runs, server: runs, badge: runs })

let app: App
async function signIn(who: typeof me) {
  me = who
  token = openSession(personOf(me.userId)!)
  Object.assign(findMe(token)!.session, me)
  app = await launch()
  await open(app)
}

async function wear(kind: keyof typeof wearers) {
  globalThis.badgeFault = undefined
  lost = ''
  await signIn(wearers[kind])
  if (app.badgeState.reception.phase !== 'idle') {
    app.end()
    await pass(5)
  }
  expect(app.getControlMode()).toBe(kind)
  expect(await runsFor(app)).toEqual(all(false))
}
beforeEach(() => wear('ble'))

const interruptions: Record<string, () => Promise<unknown>> = {
  'the page is left': async () => app.unwatchBadge(),
  'the page is left and shown again': async () => {
    app.unwatchBadge()
    await pass(0.1)
    app.watchBadge()
  },
  'the app is ended': async () => app = await launch(),
  'the badge goes out of reach': async () => globalThis.badgeFault = 'outOfRange',
  'the badge restarts': async () => globalThis.badgeFault = 'restart',
  'the answers of the badge are lost': async () => globalThis.badgeFault = 'brokenFrame',
  'the answers of the server are lost': async () => lost = 'visit-audio',
}
/** Milliseconds after the tap: the badge gets the command, then the server, then both have answered. */
const moments = [0, 40, 90, 150, 200, 300, 450, 700]

const commands = ['start', 'end'] as const
const cases = kinds.flatMap(kind => Object.keys(interruptions).flatMap(what => commands.map(command => ({ kind, what, command }))))

it.each(cases)('$kind, $what during the $command: app, server and badge agree afterwards', async ({ kind, what, command }) => {
  await wear(kind)
  for (const moment of moments) {
    if (command === 'end' && app.badgeState.reception.phase === 'idle') {
      app.start()
      await pass(5)
    }
    app[command]()
    await vi.advanceTimersByTimeAsync(moment)
    await interruptions[what]!()
    await pass(40)
    globalThis.badgeFault = undefined
    lost = ''
    app.unwatchBadge()
    await pass(10)
    await open(app)
    await pass(15)
    const { server } = await runsFor(app)
    expect(await runsFor(app), `after ${moment} ms`).toEqual(all(server))
    const isDone = server === (command === 'start')
    if (isDone)
      expect(app.badgeState.notice).toBeUndefined()
    if (what.startsWith('the page is left') || (what === 'the app is ended' && command === 'end'))
      expect(isDone, `after ${moment} ms`).toBe(true)
    if (server) {
      app.end()
      await pass(5)
    }
  }
}, 30000)

it.each(kinds)('%s: shows no error if the server did start or end the reception', async (kind) => {
  await wear(kind)
  const staysSilent = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      await pass(1)
      expect(app.badgeState.notice).toBeUndefined()
    }
  }
  lost = 'start-visit-audio'
  app.start()
  await staysSilent(15)
  expect(await runsFor(app)).toEqual(all(true))

  const reception = runningReceptionOf(me)!
  app.end()
  await vi.waitUntil(() => reception.status === 2)
  reception.status = 4
  await staysSilent(6)
  reception.status = 2
  await staysSilent(10)
  expect(await runsFor(app)).toEqual(all(false))
})

it.each(kinds)('%s: shows no error if the server reports the started reception a moment late', async (kind) => {
  await wear(kind)
  told = { code: '0', data: null }
  app.start()
  await pass(2)
  told = undefined
  await pass(2)
  expect(app.badgeState.notice).toBeUndefined()
  expect(await runsFor(app)).toEqual(all(true))
})

it.each(kinds)('%s: shows an error if the server does not report the started reception', async (kind) => {
  await wear(kind)
  told = { code: '0', data: null }
  app.start()
  await pass(5)
  told = undefined
  expect(app.badgeState.notice).toBeDefined()
})

it('offers to end a reception again only until the next one runs', async () => {
  app.start()
  await pass(5)
  const reception = runningReceptionOf(me)!
  app.end()
  await vi.waitUntil(() => reception.status === 2)
  reception.status = 1
  await pass(5)
  expect(app.badgeState.notice).toMatchObject({ type: 'end-recording-failed' })
  markEnded(reception)
  beginReception(me)
  await pass(12)
  expect(app.badgeState).toMatchObject({ notice: undefined, reception: { phase: 'receiving' } })
})

it('still offers to end a reception again when the server reports it for the first time', async () => {
  lost = 'visit-audio-running'
  app.start()
  await pass(5)
  const reception = runningReceptionOf(me)!
  lost = 'visit-audio'
  app.end()
  await vi.waitUntil(() => reception.status === 2)
  reception.status = 1
  await pass(5)
  lost = ''
  await pass(12)
  expect(app.badgeState).toMatchObject({ notice: { type: 'end-recording-failed' }, reception: { id: reception.id } })
})

it.each(kinds)('%s: an ended reception does not come back with a late answer to an older request', async (kind) => {
  await wear(kind)
  app.start()
  await pass(5)
  delay = 6000
  urls.length = 0
  while (!urls.some(url => url.includes('visit-audio-running')))
    await pass(0.1)
  delay = 0
  app.end()
  await pass(7)
  expect(await runsFor(app)).toEqual(all(false))
})

it('shows a notice while Bluetooth is off, and reconnects when it is on again', async () => {
  globalThis.badgeFault = 'bluetoothOff'
  app.start()
  await pass(5)
  expect(app.badgeState).toMatchObject({ connection: 'away', notice: { type: 'not-started' } })
  expect(await runsFor(app)).toEqual(all(false))
  globalThis.badgeFault = undefined
  await pass(12)
  expect(app.badgeState).toMatchObject({ connection: 'bluetooth', notice: undefined })
})

it('tells a user who comes back that nothing is recorded, though the badge is connected again', async () => {
  await wear('wifiBle')
  globalThis.badgeFault = 'outOfRange'
  badgeWornBy(me)!.onlineStatus = 0
  app.start()
  app.unwatchBadge()
  await pass(30)
  badgeWornBy(me)!.onlineStatus = 1
  await open(app)
  expect(app.badgeState).toMatchObject({ connection: 'wifi', notice: { type: 'recording-failed' } })
})

it('starts a reception from the notice while the phone still looks for the badge', async () => {
  globalThis.badgeFault = 'outOfRange'
  app.start()
  app.unwatchBadge()
  await pass(30)
  globalThis.badgeFault = undefined
  app.watchBadge()
  await pass(0.3)
  expect(app.badgeState).toMatchObject({ connection: 'sought', notice: { type: 'recording-failed' } })
  app.badgeState.notice!.onPositive!()
  await pass(10)
  expect(await runsFor(app)).toEqual(all(true))
})

it('goes on looking for a badge if only the server did not answer', async () => {
  await wear('wifi')
  app.unwatchBadge()
  lost = 'wifi-status'
  await open(app)
  expect(app.badgeState.connection).toBe('sought')
  lost = ''
  await pass(12)
  expect(app.badgeState.connection).toBe('wifi')
})

it('app and badge follow a reception that the front desk starts or ends', async () => {
  receptions.unshift({ id: '9', ...me, status: 1, startTime: Date.now() - DAY / 24 })
  await pass(12)
  expect(await runsFor(app)).toEqual(all(true))
  markEnded(runningReceptionOf(me)!)
  await pass(12)
  expect(await runsFor(app)).toEqual(all(false))
})

it('lets the user end a reception that the front desk started at the same moment', async () => {
  await wear('wifi')
  urls.length = 0
  while (!urls.length)
    await pass(0.1)
  sendBadgeCommand(beginReception(me), 'start')
  app.start()
  await pass(8)
  expect(app.badgeState.reception).toMatchObject({ phase: 'receiving', mayEnd: true })
})

it('stops a badge whose reception ended while the user wore another badge', async () => {
  app.start()
  await pass(5)
  const reception = runningReceptionOf(me)!
  await signIn({ userId: '101', tenantId: '301', estateId: '502' })
  expect([app.getControlMode(), await runsFor(app)]).toEqual(['ble', all(false)])
  markEnded(reception)
  await signIn(wearers.ble)
  expect(await runsFor(app)).toEqual(all(false))
})

async function reach(connection: string, onlineStatus: number) {
  badgeWornBy(me)!.onlineStatus = onlineStatus
  await pass(15)
  expect(app.badgeState.connection).toBe(connection)
}

it('stops a badge over Bluetooth that has lost its Wi-Fi just before the end of the reception', async () => {
  await wear('wifiBle')
  await reach('bluetooth', 0)
  app.start()
  await pass(5)
  await reach('wifi', 1)
  badgeWornBy(me)!.onlineStatus = 0
  app.end()
  await pass(5)
  expect(await runsFor(app)).toEqual(all(false))
  await reach('wifi', 1)
})

it.each([
  { who: 'the user', end: () => app.end() },
  { who: 'the front desk', end: () => markEnded(runningReceptionOf(me)!) },
])('leaves a recording of the badge\'s own switch alone, if the last reception began over Bluetooth, and $who ended it over Wi-Fi', async ({ end }) => {
  await wear('wifiBle')
  await reach('bluetooth', 0)
  app.start()
  await pass(5)
  await reach('wifi', 1)
  end()
  await pass(15)
  // The simulated badge does not hear the server, so it still records, as if the user had pressed its switch.
  await reach('bluetooth', 0)
  expect(await runsFor(app)).toEqual({ app: false, server: false, badge: true })
  app.badge.stopRecord()
  await reach('wifi', 1)
})

it('stops a badge over Bluetooth that records again because all answers to the end over Wi-Fi were lost', async () => {
  await wear('wifiBle')
  app.start()
  await pass(5)
  lost = 'visit-audio'
  app.end()
  await pass(5)
  lost = ''
  await reach('wifi', 1)
  await reach('bluetooth', 0)
  expect(await runsFor(app)).toEqual(all(false))
  await reach('wifi', 1)
})

it('ignores a second tap, and can end a reception right after its start', async () => {
  const before = receptions.length
  urls.length = 0
  app.start()
  app.start()
  await pass(5)
  expect(urls.filter(url => url.includes('start-visit-audio'))).toHaveLength(1)
  expect(receptions.length).toBe(before + 1)
  expect(await runsFor(app)).toEqual(all(true))
  app.end()
  app.end()
  await pass(5)
  app.start()
  await vi.waitUntil(() => app.badgeState.reception.mayEnd)
  app.end()
  await pass(5)
  expect(await runsFor(app)).toEqual(all(false))
})
