import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { toast } from '@/common/feedback'
import { submit } from './submit'

test('what works after all takes its own refusal away, and nobody else’s words', async () => {
  let code = 0
  const answer = async (msg: string) => ({ code, msg, data: null })
  const pay = () => submit({ call: () => answer('余额不足') })
  const send = () => submit({ call: () => answer('店家休息') })
  /** What can be read after deeds that are refused, and then others that work. */
  async function readsAfter(refused: (() => unknown)[], worked: (() => unknown)[]) {
    for (const [now, deeds] of [refused, worked].entries()) {
      code = now
      for (const deed of deeds) await deed()
    }
    await flushPromises()
    const words = document.querySelector<HTMLElement>('.van-toast')
    return words?.style.display === 'none' || words?.className.includes('leave') ? '' : words?.textContent
  }
  expect(await readsAfter([pay], [])).toBe('余额不足')
  expect(await readsAfter([pay], [pay])).toBe('')
  expect(await readsAfter([pay], [send])).toBe('余额不足')
  expect(await readsAfter([pay, send], [pay])).toBe('店家休息')
  expect(await readsAfter([pay], [() => toast('有新消息'), pay])).toBe('有新消息')
})
