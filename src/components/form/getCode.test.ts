/*
 * Taps the button that requests a text message code, and reads its label and the last toast to see
 * whether the countdown has started. Both tests use a fake clock, and replace `api.user.sendSms`
 * so that the server's answer can be chosen.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import GetCode from './getCode.vue'

const { toast } = vi.hoisted(() => ({ toast: vi.fn() }))
vi.mock('@/common/feedback', () => ({ toast, toastSuccess: vi.fn(), $Loading: vi.fn() }))

test('sends a code to a complete phone number once a minute, and again at once if the server refused', async () => {
  vi.useFakeTimers()
  // The mock returns this same object each time, so changing `code` below changes the next answer.
  const reply = { code: 0, msg: '发送太频繁', data: null }
  const sendSms = vi.spyOn(api.user, 'sendSms').mockImplementation(async () => reply as never)
  const button = mount(GetCode, { props: { mobile: '1380000000' } })
  const tapAndGetToast = async () => {
    await button.trigger('click')
    await flushPromises()
    return toast.mock.lastCall?.[0]
  }
  expect(await tapAndGetToast()).toBe('请输入正确的手机号！')
  await button.setProps({ mobile: '13800000001' })
  expect(await tapAndGetToast()).toBe('发送太频繁')
  expect(button.text()).toBe('获取')
  reply.code = 1
  await tapAndGetToast()
  expect(button.text()).toBe('60')
  expect(await tapAndGetToast()).toBe('请稍后获取')
  // Only the refused and the accepted request reached the server. The taps with an incomplete
  // number and during the countdown did not.
  expect(sendSms).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(button.text()).toBe('0')
  // The label stays at 0 for one more second before the button can be used again.
  await vi.advanceTimersByTimeAsync(1000)
  expect(button.text()).toBe('获取')

  await button.setProps({ waitingText: (secondsLeft) => `${secondsLeft}秒` })
  await tapAndGetToast()
  expect(button.text()).toBe('60秒')
  toast.mockClear()
  // With a custom `waitingText`, a tap during the countdown shows no toast.
  expect(await tapAndGetToast()).toBeUndefined()
  vi.useRealTimers()
})

test('needs no phone number if the page sends the code, and can count down even if the server refuses', async () => {
  vi.useFakeTimers()
  toast.mockClear()
  const sendSms = vi.spyOn(api.user, 'sendSms').mockResolvedValue({ code: 0, msg: '号码不对', data: null } as never)
  // A result of `undefined` doesn't start the countdown, but a reply with `code: 1` does.
  const send = vi.fn<() => Promise<unknown>>(async () => undefined)
  const buttonWithSend = mount(GetCode, { props: { send } })
  const tapAndGetText = async (button: typeof buttonWithSend) => {
    await button.trigger('click')
    await flushPromises()
    return button.text()
  }
  expect(await tapAndGetText(buttonWithSend)).toBe('获取')
  send.mockResolvedValue({ code: 1 })
  // Wait for the end of the tap cooldown.
  await vi.advanceTimersByTimeAsync(1000)
  expect(await tapAndGetText(buttonWithSend)).toBe('60')
  expect(toast).not.toHaveBeenCalled()

  const buttonCountingFromTap = mount(GetCode, { props: { mobile: '138', startCountdownOnTap: true } })
  // With `startCountdownOnTap`, even the incomplete number is sent, and the refusal is shown while
  // the countdown runs.
  expect(await tapAndGetText(buttonCountingFromTap)).toBe('60')
  expect(sendSms).toHaveBeenCalledWith({ mobile: '138' })
  expect(toast).toHaveBeenCalledWith('号码不对')
  vi.useRealTimers()
})
