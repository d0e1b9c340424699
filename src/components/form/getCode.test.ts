import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import GetCode from './getCode.vue'

const { toast } = vi.hoisted(() => ({ toast: vi.fn() }))
vi.mock('@/common/feedback', () => ({ toast, toastSuccess: vi.fn(), $Loading: vi.fn() }))

test('a code is sent to a whole number, once a minute, and again at once after a refusal', async () => {
  vi.useFakeTimers()
  const answer = { code: 0, msg: '发送太频繁', data: null }
  const sendSms = vi.spyOn(api.user, 'sendSms').mockImplementation(async () => answer as never)
  const button = mount(GetCode, { props: { mobile: '1380000000' } })
  const tap = async () => {
    await button.trigger('click')
    await flushPromises()
    return toast.mock.lastCall?.[0]
  }
  expect(await tap()).toBe('请输入正确的手机号！')
  await button.setProps({ mobile: '13800000001' })
  expect(await tap()).toBe('发送太频繁')
  expect(button.text()).toBe('获取')
  answer.code = 1
  await tap()
  expect(button.text()).toBe('60')
  expect(await tap()).toBe('请稍后获取')
  expect(sendSms).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(button.text()).toBe('0')
  await vi.advanceTimersByTimeAsync(1000)
  expect(button.text()).toBe('获取')

  await button.setProps({ waitingText: (left) => `${left}秒` })
  await tap()
  expect(button.text()).toBe('60秒')
  toast.mockClear()
  expect(await tap()).toBeUndefined()
  vi.useRealTimers()
})

test('a request of its own needs no number, and one that counts at once does so whatever comes of it', async () => {
  vi.useFakeTimers()
  toast.mockClear()
  const sendSms = vi.spyOn(api.user, 'sendSms').mockResolvedValue({ code: 0, msg: '号码不对', data: null } as never)
  const send = vi.fn<() => Promise<unknown>>(async () => undefined)
  const own = mount(GetCode, { props: { send } })
  const tap = async (button: typeof own) => {
    await button.trigger('click')
    await flushPromises()
    return button.text()
  }
  expect(await tap(own)).toBe('获取')
  send.mockResolvedValue({ code: 1 })
  // The button rests after an answer.
  await vi.advanceTimersByTimeAsync(1000)
  expect(await tap(own)).toBe('60')
  expect(toast).not.toHaveBeenCalled()

  const atOnce = mount(GetCode, { props: { mobile: '138', countFromTap: true } })
  expect(await tap(atOnce)).toBe('60')
  expect(sendSms).toHaveBeenCalledWith({ mobile: '138' })
  expect(toast).toHaveBeenCalledWith('号码不对')
  vi.useRealTimers()
})
