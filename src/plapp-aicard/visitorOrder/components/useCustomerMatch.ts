import type { KnownCustomer, NextStep, PhoneMatch } from '@/api/visitOrder'
import { computed, ref, shallowRef } from 'vue'
import { toast } from '@/kit/feedback'
import { navigate } from '@/kit/pages'
import { getUserInfoSync } from '@/pl-base/utils/storage'

export type MatchResult = Pick<NextStep, 'userId' | 'customerId' | 'minorSaleUsersId' | 'mergeItem'>

interface Question {
  title: string
  text?: string
  /** The customers to choose from. With a list, the two buttons are one above the other. */
  list?: KnownCustomer[]
  cancelText: string
  cancel?: () => void
  confirmText?: string
  confirm?: () => void
}

/** If the typed phone number is already known, asks the user which customer the visit order is for. */
export function useCustomerMatch(phone: () => string, settle: (settled: MatchResult) => void) {
  const me = getUserInfoSync().id!
  const question = shallowRef<Question>()
  const visible = ref(false)
  const ticked = ref('')
  const chosen = computed(() => question.value?.list?.find(({ id }) => id === ticked.value))

  function ask(next: Question) {
    question.value = next
    visible.value = true
  }

  const assist = ({ id: customerId, user }: KnownCustomer) => settle({ userId: user!.id, minorSaleUsersId: me, customerId })
  const receive = ({ id: customerId }: KnownCustomer) => settle({ userId: me, customerId })

  const askOwner = (customer: KnownCustomer) => ask({
    title: `查询到该客户的归属销售为${customer.user?.name ?? ''}`,
    cancelText: '取消',
    confirmText: '确认并继续创建',
    confirm: () => receive(customer),
  })

  const askMajor = (customer: KnownCustomer, mayCreate: boolean) => ask({
    title: `查询到手机号的主销为${customer.user?.name ?? ''}`,
    cancelText: '我为辅销',
    cancel: () => customer.sameDayLastVisitId ? askSameDay(customer, assist) : assist(customer),
    confirmText: mayCreate ? '创建新客户' : '',
    confirm: () => receive(customer),
  })

  const askSameDay = (customer: KnownCustomer, goOn: (customer: KnownCustomer) => void, text?: string) => ask({
    title: '该手机号已有到访数据',
    text,
    cancelText: '继续创建',
    cancel: () => goOn(customer),
    confirmText: customer.sameDayLastVisitUserIds?.includes(me) ? '查看' : '',
    confirm: () => navigate('/plapp-aicard/visitorDetail/customer', { id: customer.sameDayLastVisitId }),
  })

  function judge(customer: KnownCustomer) {
    if (customer.userId !== me)
      askOwner(customer)
    else if (customer.user && customer.user.id !== me)
      askMajor(customer, false)
    else if (customer.sameDayLastVisitId)
      askSameDay(customer, receive, '查询到当日该手机号客户已有到访数据')
    else
      receive(customer)
  }

  const askSame = (list: KnownCustomer[]) => ask({
    title: '该手机号疑似相同',
    text: '疑似客户在系统中已存在，请判断是否为同位客户：',
    list,
    cancelText: '是，合并为一位客户',
    cancel: merge,
    confirmText: '否，创建新客户',
    confirm: () => settle({ userId: me, customerId: chosen.value?.id }),
  })

  /** The user has confirmed that the ticked customer is the visitor. */
  function merge() {
    const customer = chosen.value
    if (!customer)
      toast('请选择客户')
    else if (customer.userId && customer.userId !== me)
      askOwner(customer)
    else if (customer.user && customer.user.id !== me)
      askMajor(customer, true)
    else
      settle({ userId: me, customerId: customer.id, mergeItem: { ...customer, phone: fullerPhone(customer) } })
  }

  /** The customer's own number if it is complete and the typed number is not; otherwise the typed number. */
  function fullerPhone(customer: { phone: string }): string {
    const isWhole = /^\d+$/.test(customer.phone)
    return isWhole && phone().includes('*') ? customer.phone : phone()
  }

  function start({ matchType, preciseCustomer, suspectedCustomers }: PhoneMatch) {
    ticked.value = ''
    if (matchType === 1 && preciseCustomer)
      judge(preciseCustomer)
    else if (matchType === 2 && suspectedCustomers?.length)
      askSame(suspectedCustomers)
    else if ([0, 1, 2].includes(Number(matchType ?? 0)))
      settle({ userId: me })
  }

  return { question, visible, ticked, start }
}
