/*
 * Taps faster than the app can change its screen, and checks that extra taps neither hit what
 * appears under the finger nor get lost where each one counts. The first tests repeat a double tap
 * with several pauses, because a dialog may be closing, closed or replaced when the second tap
 * arrives. Where points are at stake, the log of received requests has to stay free of exchanges.
 * Later tests require the opposite: plus buttons, keys and emojis must register each tap. The last
 * test stops the phone's clock to make the timing independent of the machine's speed.
 */
import { expect, test } from 'vitest'
import { doorCart } from '../server/data/doors.ts'
import { beefCertificates } from '../server/data/notices.ts'
import { receivedRequests } from '../server/faults.ts'
import { openPhone } from './browser.ts'

/** Times between two taps in ms. What has moved under the finger in the meantime depends on the time. */
const pauses = [100, 200, 300, 400]

test('keeps the chosen address after a double tap on 确认, and doesn’t tap the button that exchanges points', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/my/integralMall/confirmChange', { id: 7 })
  await phone.tap('线上发货兑换')
  const confirmButton = phone.page.getByRole('button', { name: '确认', exact: true })
  // Alternate between two addresses, so that each round really changes the choice. An address kept
  // from the previous round would fail the check.
  for (const [index, pause] of pauses.entries()) {
    const address = index % 2 ? '1号楼301' : '镇中学传达室'
    await phone.tap(/^地址：/)
    await phone.expectText('选择地址')
    await phone.tap(address)
    await phone.tapRepeatedly(confirmButton, { pause })
    await phone.expectNoText('选择地址')
    await phone.expectText(`地址：${address}`)
  }
  // Covers all the rounds at once: none of the second taps may have reached the button behind the
  // dialog.
  expect(receivedRequests.filter(({ path }) => path === '/api/Integral/doChange')).toEqual([])
})

test('exchanges no points if an impatient user keeps tapping the button that opens the exchange', async () => {
  const phone = await openPhone({ as: '林小满' })
  // The taps go on for about a second, so some of them arrive while the next page is opening or
  // already there.
  for (const [times, pause] of [
    [4, 350],
    [4, 400],
    [5, 250],
  ]) {
    await phone.openPage('pages/my/integralMall/goodsDetails', { id: 1 })
    await phone.tapRepeatedly('立即兑换', { times, pause })
    await phone.waitUntilLoaded()
    await phone.expectPage('pages/my/integralMall/confirmChange')
  }
  expect(receivedRequests.filter(({ path }) => path === '/api/Integral/doChange')).toEqual([])
})

test('closes the rules of the membership after a double tap, and keeps them closed', async () => {
  const phone = await openPhone({ as: '林小满' })
  for (const pause of pauses) {
    await phone.relaunch('pages/third_goods/member_card/memberCenter')
    await phone.tapRepeatedly('关闭', { pause })
    // This tap also serves as the check, as it needs the rules to be out of the way.
    await phone.tap('白银会员')
  }
})

test('lets users choose a time after they have double-tapped 下一步 below the dates', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/housekeeping/placeOrder')
  const confirmButton = phone.page.getByRole('button', { name: '确认', exact: true })
  for (const pause of pauses) {
    await phone.tap('上门时间')
    await phone.tapRepeatedly('下一步', { pause })
    // Works only if the times are still open. A second tap that hit this button would already have
    // closed them.
    await confirmButton.tap()
  }
})

test('shows the buttons for the quantity of a door after a double tap, but keeps the quantity', async () => {
  const phone = await openPhone({ as: '许木匠' })
  // Copies the number, so later changes to the cart entry can't alter the expected value.
  const { quantity } = doorCart[0]!
  for (const pause of pauses) {
    await phone.relaunch('pages/doorDupplyChain/buyWood/shoppingCart', { merchantId: 3447, shangjia: 3447 })
    await phone.tapRepeatedly('改数量', { pause })
    await phone.expectText('增加')
  }
  // Wait for pending requests first, or a change of the quantity could arrive after the check.
  await phone.waitUntilLoaded()
  expect(doorCart[0]!.quantity).toBe(quantity)
})

test('ignores a quick tap on the next delete button after the user has removed an option of a poll', async () => {
  const phone = await openPhone({ as: '林小满' })
  await phone.openPage('pages/userModule/dating/dynamic/emotionalRelease')
  await phone.tap('添加投票')
  for (let count = 0; count < 2; count++) await phone.tap('添加选项')
  await phone.waitUntilLoaded()
  // The callback runs in the page without interruption. Neither a new rendering nor a timer can
  // come between the click and the second check, so the protection has to take effect during the
  // click itself.
  const canTapNextButton = await phone.page.getByLabel('删除选项').evaluateAll((buttons) => {
    const [firstButton, nextButton] = buttons as HTMLElement[]
    const { x, y } = nextButton!.getBoundingClientRect()
    // Tests a point 9 pixels inside the button's original position. The topmost element there may
    // be an icon within the button, hence the call of contains.
    const isNextButtonAtPosition = () => nextButton!.contains(document.elementFromPoint(x + 9, y + 9))
    const couldTapBefore = isNextButtonAtPosition()
    firstButton!.click()
    return [couldTapBefore, isNextButtonAtPosition()]
  })
  // The first value proves that the point did hit the next button before the click, which gives
  // the second one its meaning.
  expect(canTapNextButton).toEqual([true, false])
})

test('keeps the keyboard open after a double tap on the label of a text field', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { page } = phone
  await phone.openPage('pages/recruitment/enterprise/addPosition')
  const label = page.getByText('职位描述')
  await label.tap({ position: { x: 9, y: 9 } })
  // Measure after the first tap, because focusing the field may have scrolled the page.
  const { x, y } = (await label.boundingBox())!
  await page.waitForTimeout(100)
  // Tap raw coordinates, since a tap on the locator would wait for the label to be ready and could
  // lengthen the pause.
  await page.touchscreen.tap(x + 9, y + 9)
  await expect.poll(() => page.getByLabel('职位描述').evaluate((field) => field === document.activeElement)).toBe(true)
})

test('counts each of several quick taps on plus buttons, the keys of a keypad and emojis', async () => {
  const phone = await openPhone({ as: '周德海' })
  const fiveTaps = { times: 5, pause: 150 }
  await phone.openPage('pages/recruitment/enterprise/addPosition')
  await phone.tapRepeatedly('增加', fiveTaps)
  // The quantity starts at 1, so five counted taps make 6.
  await expect.poll(() => phone.page.getByLabel('数量').inputValue()).toBe('6')

  await phone.openPage('pages/infomation/HM-chat', { toUid: 101 })
  await phone.tap('表情')
  await phone.tapRepeatedly(phone.topPage.locator('.emoji a').first(), fiveTaps)
  // Each emoji is inserted as a code in square brackets, and the pattern requires exactly five of
  // them.
  await expect.poll(() => phone.page.getByLabel('说点什么').inputValue()).toMatch(/^(\[[^\]]+\]){5}$/)

  await phone.openPage('pages/third_goods/member_card/memberCenter')
  await phone.tap('关闭')
  await phone.tap('白银会员')
  await phone.tap('开通会员')
  await phone.tap(/^余额/)
  await phone.tapRepeatedly(phone.topPage.locator('.keys').getByText('1'), { times: 6 })
  // The password is checked once it has six digits. The message therefore shows that none of the
  // six taps got lost.
  await phone.expectText('支付密码不对')
})

test('zooms into a picture and keeps a video playing after a double tap, and adds a shirt to the laundry for each quick tap', async () => {
  const phone = await openPhone({ as: '林小满' })
  const { clock, touchscreen } = phone.page
  await clock.install()
  /** Stops the phone's clock, so that all further taps count as quick, even if this machine is busy. */
  async function stopClock() {
    // The clock can't go back, so stop it at a time that is still ahead when the phone receives the command.
    const oneMinuteLater = (await phone.page.evaluate(() => Date.now())) + 60_000
    await clock.pauseAt(oneMinuteLater)
  }

  await phone.openPage('pages/buysellcattle/infoDeil', { type: 3, datainfo: JSON.stringify(beefCertificates) })
  await phone.topPage.locator('.whole').first().tap()
  const picture = phone.page.locator('.van-image-preview__image')
  // A trial waits until the picture can be tapped, but doesn't tap it. This has to happen before
  // the clock stops, because animations may need it and the raw taps below don't wait.
  await picture.tap({ trial: true })
  await stopClock()
  await touchscreen.tap(180, 400)
  await touchscreen.tap(180, 400)
  // Let the time go on, so that the zoom can finish.
  await clock.resume()
  const doubleSize = 'matrix(2,'
  await expect.poll(() => picture.getAttribute('style')).toContain(doubleSize)
  await phone.tap('关闭')
  await picture.waitFor({ state: 'hidden' })

  await phone.openPage('pages/merchant/exploreShop/exploreShopDetail', { id: 26 })
  const video = phone.topPage.locator('video')
  const isPlaying = () => video.evaluate((element: HTMLVideoElement) => !element.paused)
  await video.tap({ trial: true })
  const { x, y, height } = (await video.boundingBox())!
  // Aims at the play button near the lower left corner of the video.
  const tapPlayButton = () => touchscreen.tap(x + 25, y + height - 48)
  await stopClock()
  await tapPlayButton()
  await expect.poll(isPlaying).toBe(true)
  await tapPlayButton()
  // If the second tap reached the video, the browser would pause it a moment later.
  await phone.page.waitForTimeout(200)
  expect(await isPlaying()).toBe(true)
  await clock.resume()

  await phone.openPage('pages/userModule/laundry/laundryClassification', { categoryId: 1 })
  const shirt = phone.topPage.getByRole('button', { name: '衬衫' })
  await shirt.tap({ trial: true })
  const shirtBox = (await shirt.boundingBox())!
  await stopClock()
  for (const pieceCount of ['1', '2', '3']) {
    await touchscreen.tap(shirtBox.x + 20, shirtBox.y + 20)
    // Advance the stopped clock by exactly 250 ms, so the three taps come at 0, 250 and 500 ms of
    // the phone's time, however long the checks take.
    await clock.runFor(250)
    await shirt.getByText(pieceCount, { exact: true }).waitFor()
  }
})
