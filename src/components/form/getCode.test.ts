import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { api } from '@/api'
import GetCode from './getCode.vue'

const { toast } = vi.hoisted(() => ({ toast: vi.fn() }))
vi.mock('@/common/feedback', () => ({ toast, toastDone: vi.fn(), $Loading: vi.fn() }))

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

  await button.setProps({ waiting: '获取验证码' })
  await tap()
  expect(button.text()).toBe('获取验证码60')
  toast.mockClear()
  expect(await tap()).toBeUndefined()
  vi.useRealTimers()
})
