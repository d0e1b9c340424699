/*
 * Mounts the chat page with messages passed as props, and checks the resend hint and the text
 * announced to screen readers.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import type { OutgoingMessage } from '@/store/outgoing'
import ChatPage from './chatPage.vue'

const message: OutgoingMessage = {
  id: -1,
  message_id: 'a',
  to_uid: 102,
  msg_type: 1,
  content: '在吗？',
  failed: false,
  connectionNumber: 1,
  after: 0,
}

test.each([true, false])('offers to send a message again if its delivery has failed: %s', (failed) => {
  const page = mount(ChatPage, { props: { myUid: 101, ChatRecord: [{ ...message, failed }] } })
  expect(page.text().includes('点击重发')).toBe(failed)
})

test('announces each message from the other user to screen readers, even if the text is the same', async () => {
  vi.useFakeTimers()
  // `to_uid` equals `myUid`, which makes this an incoming message.
  const reply = { ...message, id: 1, to_uid: 101, content: '好' }
  const page = mount(ChatPage, { props: { myUid: 101, ChatRecord: [reply] } })
  // The second message has the same text but a new id, so comparing texts alone would miss it.
  await page.setProps({ ChatRecord: [reply, { ...reply, id: 2 }] })
  await vi.advanceTimersByTimeAsync(500)
  expect(page.get('[role=status]').text()).toBe('好')
  vi.useRealTimers()
})
