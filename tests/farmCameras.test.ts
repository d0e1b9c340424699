/*
 * Plays a farmer who manages barns, cameras and ear tags. The first test binds two cameras to a
 * new barn and switches between live video and recordings; the second registers an animal, finds
 * it by its tag and records its departure. Visible texts steer the steps, while the fields of the
 * recorded requests prove what the server was really asked for.
 */
import { expect, test } from 'vitest'
import { receivedRequests } from '../server/faults.ts'
import { choosePicture, openPhone } from './browser.ts'
import { choosePickerValues } from './pickers.ts'

/** Returns the fields of all requests to an API method for merchants. */
const getRequestFields = (method: string) =>
  receivedRequests.filter(({ path }) => path === `/api/merchant/${method}`).map(({ fields }) => fields)

test('lets a farmer add a barn with two cameras, and watch live video or a recording', async () => {
  const phone = await openPhone({ as: '吴春生' })
  await phone.openPage('pages/buysellcattle/video/breedingList')
  // Add a barn with its first camera.
  await phone.tap('添加栋舍')
  // The barn list has a button with the same text as the page before. Without this wait, the next
  // tap could still hit the old one.
  await phone.expectPage('pages/buysellcattle/video/housesList')
  await phone.tap('添加栋舍')
  await phone.fillIn('栋舍名称', '产房')
  await phone.tap('确认')
  await phone.expectText('请输入设备编号')
  await phone.fillIn('绑定设备编号', 'QH-NC-0901')
  await phone.tap('确认')
  await phone.expectPage('pages/buysellcattle/video/housesList')

  // Add a second camera. The first number belongs to a camera that is already in use.
  const barn = phone.topPage.locator('.lm-card', { hasText: '产房' })
  await barn.getByText('设备2绑定').tap()
  await phone.fillIn('请输入设备编号', 'QH-NC-0101')
  await phone.tap('绑定')
  await phone.expectText('这个设备已经绑定过了')
  await phone.fillIn('请输入设备编号', 'QH-NC-0902')
  await phone.tap('绑定')
  await barn.getByText('设备2解绑').waitFor()

  await barn.getByText('查看视频').tap()
  await phone.expectText('设备编号:QH-NC-0902')
  const videos = phone.topPage.locator('video')
  await expect.poll(() => videos.count()).toBe(2)

  // Watch the recording of an hour, and then jump to its last minute.
  await phone.tap('回放')
  // The live videos have to be gone first. Otherwise the two videos expected further down could be
  // the old ones, and not the recordings.
  await expect.poll(() => videos.count()).toBe(0)
  await phone.tap('23:00')
  await phone.tap('确认')
  await phone.expectText('请选择时间')
  await phone.tap('选择日期')
  await phone.tap('今天')
  await phone.tap('确认')
  await expect.poll(() => videos.count()).toBe(2)
  // Takes the first recorded request. Both times are read as dates, so their difference is in
  // milliseconds: one hour is 3,600,000.
  const [{ stTime, edTime }] = getRequestFields('getPlayUrlByRangeTime') as [{ stTime: string; edTime: string }]
  const oneHour = 3_600_000
  expect(Date.parse(edTime) - Date.parse(stTime)).toBe(oneHour)

  // Keeps the date and changes the time, so a start at 23:00:00 becomes 23:59:00 on the same day.
  const lastMinute = stTime.replace('23:00:00', '23:59:00')
  // The browser limits `scrollLeft` to the largest possible value, so setting it to the full width
  // moves the slider to its end, whatever the size of the screen.
  await phone.page.getByLabel('选择分钟').evaluate((slider) => (slider.scrollLeft = slider.scrollWidth))
  // Compares the whole list of requests: one for each camera, in this order, and none for the
  // minutes passed on the way. Polling is needed because the requests follow the scrolling with a
  // delay.
  await expect
    .poll(() => getRequestFields('getPlayUrlByTime').map(({ deviceCode, time }) => [deviceCode, time]))
    .toEqual([
      ['QH-NC-0901', lastMinute],
      ['QH-NC-0902', lastMinute],
    ])
  // Return to the live video.
  await phone.tap('观看直播')
  await phone.expectText('选择日期')
  expect(await phone.page.getByLabel('选择分钟').count()).toBe(0)
})

test('lets a farmer register an animal’s ear tag, search for the tag, and record that the animal leaves the farm', async () => {
  const phone = await openPhone({ as: '吴春生' })
  await phone.openPage('pages/buysellcattle/video/addErbiao')
  // `field` is the text the field shows at the moment: first its placeholder, later the chosen
  // value. That is how the farm can be changed below by its old name. The last line waits until
  // the old text has gone.
  async function chooseValue(field: string, value: string) {
    await phone.tap(field)
    await choosePickerValues(phone, value)
    await phone.tap('确认')
    await phone.expectNoText(field)
  }
  await chooseValue('请选择养殖场', '桑溪吴家牛场')
  await chooseValue('请选择栋舍', '母牛栏')
  await chooseValue('请选择养殖品种', '西门塔尔牛')
  await chooseValue('请选择养殖类型', '猪')
  // The chosen barn doesn't belong to the new farm, so the farmer has to choose another one.
  await chooseValue('桑溪吴家牛场', '南坡羊圈')
  await phone.fillIn('平均体重（公斤）', '310')
  await phone.fillIn('请输入电子耳标号', '861 / 0777')
  await phone.tap('确认')
  await phone.expectText('请选择养殖场和栋舍')
  await chooseValue('请选择栋舍', '羊圈东棚')
  await phone.tap('添加上传图片(带耳标照片）')
  await choosePicture(phone, '相册图片')
  await phone.tap('确认')
  await phone.expectText('登记成功')
  // Looks at the latest registration. The breed has survived the change of farm, the tag keeps its
  // spaces and slash, and the picture has become a web address, so it was uploaded before.
  expect(getRequestFields('labelRegister').at(-1)).toMatchObject({
    farmName: '南坡羊圈',
    placeName: '羊圈东棚',
    breed_label: '西门塔尔牛',
    labelNumbers: [{ number: '861 / 0777', femaleNumber: '', weight: '310', url: expect.stringMatching(/^https?:/) }],
  })

  // Find the animal by its ear tag, and record its departure.
  await phone.openPage('pages/buysellcattle/video/niuzList')
  const departureButton = phone.topPage.locator('.lm-bar').getByText('出栏')
  await departureButton.tap()
  await phone.expectText('请选择出栏的耳标')
  await phone.fillIn('请输入耳标号', '0777')
  await phone.tap('搜索')
  // Waits until the other tags have left the list. Selecting all of them too early would include
  // animals that the search was meant to filter out.
  await phone.expectNoText(/8610026/)
  await phone.tap('全选')
  await departureButton.tap()
  await phone.expectPage('pages/buysellcattle/video/chulanForm')
  await phone.expectText('出栏数量：1')
  const submitButton = phone.topPage.locator('.lm-bar').getByText('确认')
  await submitButton.tap()
  await phone.expectText('请把出栏信息填完整')
  // The form's own bar has a button with the same text, and pickers that are closed may remain in
  // the page. Hence the search inside the visible picker.
  const pickerConfirmButton = phone.page.locator('.van-picker').filter({ visible: true }).getByText('确认')
  await phone.tap('请选择目的地类型')
  await pickerConfirmButton.tap()
  await phone.fillIn('目的地名称', '青禾屠宰场')
  await phone.fillIn('目的地地址', '青禾县工业园 12 号')
  await phone.tap('请选择出栏日期')
  await phone.tap('今天')
  await submitButton.tap()
  await phone.expectPage('pages/buysellcattle/video/niuzList')
  // The one tag that the search had found has left the farm, so the list has nothing more to show.
  await phone.expectText('没有找到耳标')
})
