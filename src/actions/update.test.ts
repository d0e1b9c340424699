/*
 * Checks when `$update` offers and starts an installation, and what it tells the user if that
 * fails. The platform and the dialogs are mocked, so each test sets the user's answer and the
 * installer's result, and then looks at the recorded calls.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $Loading, showConfirm, toast } from '@/common/feedback'
import { installAppUpdate } from '@/platform/files'
import { $update } from './update'

// On any other system, `$update` returns before it asks anything.
vi.mock('@/platform/app', () => ({ system: 'android' }))
vi.mock('@/platform/files')
vi.mock('@/common/feedback')
beforeEach(() => {
  // This also removes the mocked answers, so the user's consent has to be set again afterwards.
  vi.resetAllMocks()
  vi.mocked(showConfirm).mockResolvedValue(true)
})

test('installs a different version if the user agrees', async () => {
  vi.mocked(installAppUpdate).mockResolvedValue({ status: 200 })
  // The server can withdraw a version and offer an older one.
  await $update('1.0.9', '1.1.0')
  expect(installAppUpdate).toHaveBeenCalledWith(expect.stringMatching(/^https?:\/\/[^/]+\/\/uploads\/marvo\.apk$/))
  expect(toast).not.toHaveBeenCalled()

  vi.mocked(installAppUpdate).mockClear()
  vi.mocked(showConfirm).mockResolvedValue(false)
  await $update('1.0.9', '1.1.0')
  expect(installAppUpdate).not.toHaveBeenCalled()
})

test.each(['', 'token不能为空', '<html>'])('ignores the reply "%s", which is not a version', async (reply) => {
  await $update(reply, '1.0.0')
  expect(showConfirm).not.toHaveBeenCalled()
  expect(toast).not.toHaveBeenCalled()
})

test('tells the user why the installation has failed', async () => {
  vi.mocked(installAppUpdate).mockResolvedValueOnce({ status: 0 })
  await $update('2', '1')
  expect(toast).toHaveBeenCalledWith('下载失败，请检查网络链接')

  // A rejected installation opens a dialog with the code and the message, while a status other
  // than 200 only shows a toast.
  vi.mocked(installAppUpdate).mockRejectedValueOnce({ code: '-1205', message: '安装包损坏' })
  await $update('2', '1')
  expect(showConfirm).toHaveBeenLastCalledWith({ content: '安装apk文件失败[-1205]：安装包损坏', cancelText: false })
  expect($Loading).toHaveBeenLastCalledWith(false)
})
