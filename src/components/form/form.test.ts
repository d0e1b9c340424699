/*
 * Mounts form fields and buttons in a simulated page, acts on them as a user would, and compares
 * the form object, the rendered text or the toasts with the expected result. Most tests pass a
 * reactive form and a list of field descriptions to `useFormFields`, and render the result with
 * `mountForm`. The button tests at the end run on a fake clock, and some of them replace
 * `stack.top` by hand. The toast mock, the clock and `stack` are shared by the whole file, so a
 * test that changes the clock or the stack has to restore it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { defineComponent, h, reactive, ref, shallowRef, type Component } from 'vue'
import { api } from '@/api'
import { createLengthCheck, isIdCardNumber, isMobileNumber, isPositiveAmount } from '@/common/checks'
import { signalPageLeave } from '@/common/overlays'
import { pageKey } from '@/runtime/page'
import { stack, type Page } from '@/runtime/stack'
import ActionButton from './ActionButton.vue'
import DatePicker from './DatePicker.vue'
import FormRows from './FormRows.vue'
import { loadBusinessCategories } from './loadBusinessCategories'
import { useFormFields, type FormFields } from './useFormFields'

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use a variable that
 * `vi.hoisted` creates even earlier.
 */
const toast = vi.hoisted(() => vi.fn())
vi.mock('@/common/feedback', () => ({ toast }))
afterEach(() => toast.mockReset())

/**
 * The cast to `Component` turns off the type check of the props, so a misspelt prop would only
 * show up when the test runs.
 */
const mountForm = <Form extends object>(fields: FormFields<Form>) =>
  mount(defineComponent(() => () => h(FormRows as Component, { fields })))

describe('validation', () => {
  // The first two tests share this form, and the values that one step sets stay for the next.
  const form = reactive({ type: 1, name: '', phone: '', address: '', detail: '' })
  const fields = useFormFields(form, [
    { name: 'name', label: '姓名', required: '请输入名称' },
    {
      name: 'phone',
      kind: 'phone',
      required: '手机号不能为空',
      // A check returns true or the error message, which is why `||` is enough here.
      check: (text) => isMobileNumber(text) || '手机号要 11 位',
    },
    { name: 'address', kind: 'region', required: '请选择地区', showIf: () => form.type === 2 },
    { name: 'detail', required: '请填写详细地址', check: createLengthCheck(2, 100) },
  ])

  test('shows the first error as a toast, and ignores hidden fields', () => {
    /** Returns true if the form is valid, otherwise the toasts. */
    const checkAfter = (input: Partial<typeof form>, ...names: ('address' | 'detail')[]) => {
      // Only the given fields change, so each expectation below builds on those before it and
      // their order matters.
      Object.assign(form, input)
      toast.mockReset()
      // If the form is invalid, this returns the argument list of each call. `[['请输入名称']]`
      // therefore also proves that there was exactly one toast.
      return fields.check(...names) || toast.mock.calls
    }
    expect(checkAfter({})).toEqual([['请输入名称']])
    expect(checkAfter({ name: '林小满' })).toEqual([['手机号不能为空']])
    expect(checkAfter({ phone: '1380000000' })).toEqual([['手机号要 11 位']])
    // One character is too short for `createLengthCheck(2, 100)`. The toast is the field's
    // `required` text, although the field isn't empty.
    expect(checkAfter({ phone: '13800000001', detail: '家' })).toEqual([['请填写详细地址']])
    expect(checkAfter({ detail: '20 号二楼' })).toBe(true)
    // Type 2 makes `showIf` true, so the address, which has been empty all along, now counts.
    expect(checkAfter({ type: 2 })).toEqual([['请选择地区']])
    // Both named fields are empty. The address comes first in the field list, but `detail` comes
    // first in the arguments, and that order decides.
    expect(checkAfter({ detail: '' }, 'detail', 'address')).toEqual([['请填写详细地址']])
  })

  test('shows all errors beside their fields until the user changes them', async () => {
    // Type 1 hides the address again, which the previous test left visible.
    Object.assign(form, { type: 1, name: '', phone: '138', detail: '' })
    const page = mountForm(fields)
    fields.check()
    await flushPromises()
    const getErrors = () => page.findAll('.fault').map((error) => error.text())
    // Without names, `check` marks all three invalid fields, while the toast in the previous test
    // showed only the first error.
    expect(getErrors()).toEqual(['请输入名称', '手机号要 11 位', '请填写详细地址'])
    // The first input is the name. Its error disappears without another `check`, and the other two
    // stay.
    await page.get('input').setValue('林')
    expect(getErrors()).toEqual(['手机号要 11 位', '请填写详细地址'])
  })

  // Each row holds a check, the values it must accept and those it must reject. Two of the
  // rejected ID numbers look plausible: one ends in 1 instead of the check character X, and the
  // other has 13 as its month.
  test.each([
    [isMobileNumber, ['13800000001', '16600000001'], ['12800000001', '1380000000', '138000000012']],
    [isPositiveAmount, ['0.5', '12', '12.34', '5.'], ['0', '1.234', '-1', '.', '十']],
    [isIdCardNumber, ['11010519491231002X', '11010519491231002x'], ['110105194912310021', '110105194913310020', '']],
  ])('%o accepts only valid values', (isValid, validValues, invalidValues) => {
    // Comparing lists instead of single results makes a failure show which value was judged
    // wrongly.
    expect(validValues.filter(isValid)).toEqual(validValues)
    expect(invalidValues.filter(isValid)).toEqual([])
  })
})

test('removes invalid characters from numbers while the user is typing', async () => {
  const form = reactive({ price: '', phone: '', card: '' })
  const page = mountForm(
    useFormFields(form, [
      { name: 'price', kind: 'money' },
      { name: 'phone', kind: 'phone' },
      { name: 'card', kind: 'digits' },
    ]),
  )
  const [price, phone, card] = page.findAll('input')
  // The currency sign and the second point are dropped, which gives 12.5678, and the decimals are
  // then cut to two.
  await price!.setValue('¥12.5.678')
  // The number is wrapped in invisible marks for the text direction. They have to go along with
  // the country code, the space and the hyphens, and the full-width digits become ordinary ones.
  await phone!.setValue('\u202a+86 138-0000-０００1\u202c')
  await card!.setValue('６２２８.4804 0256')
  expect(form).toEqual({ price: '12.56', phone: '13800000001', card: '622848040256' })
  // The Chinese full stop counts as the decimal point. The sign `㎡` must vanish as a whole,
  // because splitting it into `m2` would leave a digit and give 12.52.
  await price!.setValue('１2。５㎡')
  expect(form.price).toBe('12.5')
  // While the keyboard is composing a character, replacing it would make the keyboard insert it twice.
  price!.element.value = '３'
  // `setValue` would send an `input` event without `isComposing`, so the value is set on the
  // element and the event is sent separately.
  await price!.trigger('input', { isComposing: true })
  expect(price!.element.value).toBe('３')
  await price!.trigger('compositionend')
  expect(form.price).toBe('3')
  await price!.setValue('12.56')
  // The cleaned text equals what the form already holds, so the form doesn't change and Vue sees
  // no reason to render. The input must lose the `x` all the same, so the next line looks at the
  // element.
  await price!.setValue('12.56x')
  expect(price!.element.value).toBe('12.56')
})

test.each([
  ['the user has chosen none yet', ''],
  ['the chosen time has passed while the form was open', '2026-12-31 23:10'],
])('preselects the earliest allowed time, even on the next day, if %s', async (_, time) => {
  // Only `Date` is fake, so the timers still run. The month counts from 0: it is 23:55 on 31
  // December, and the earliest allowed time is ten minutes later, in the next year.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 31, 23, 55) })
  const form = reactive({ time })
  const page = mountForm(useFormFields(form, [{ name: 'time', kind: 'dateTime', minDate: new Date(2027, 0, 1, 0, 5) }]))
  await page.get('.lm-row').trigger('click')
  // The picker needs two confirmations. No wheel is turned, so the form receives exactly what was
  // preselected.
  for (let wheels = 0; wheels < 2; wheels++) {
    await flushPromises()
    await page.get('.van-picker__confirm').trigger('click')
  }
  await flushPromises()
  // The real clock returns before the expectation, so a failure can't leave the fake date to the
  // next tests.
  vi.useRealTimers()
  expect(form.time).toBe('2027-01-01 00:05')
})

test('keeps the displayed month and the selected day of an open calendar if the page reloads its data', async () => {
  // Each call creates new arrays and a new `Date` with the same content, as a reload would. A
  // component that compares them by identity would take them for a change.
  const getProps = () => ({
    kind: 'range' as const,
    chosen: ['2026-11-15', '2026-11-16'],
    maxDate: new Date(2027, 0, 31),
  })
  const page = mount(DatePicker, { props: { ...getProps(), modelValue: true } })
  const getSelectedDays = () =>
    page.findAll('.van-calendar__day [aria-pressed=true]').map((day) => day.attributes('aria-label'))
  // This tap starts a new range on the 20th, which has no end yet.
  await page.get('[aria-label^="11月20日"]').trigger('click')
  await page.setProps(getProps())
  // If the new props had reset the calendar, the 15th and 16th would be selected again.
  expect(getSelectedDays()).toEqual(['11月20日星期五'])
})

test.each([
  ['in the order of the choices', '商品', {}, ['收单/商品', '收单', '']],
  ['with a custom separator', '商品', { separator: '|' }, ['收单|商品', '收单', '']],
  ['as an array', ['商品'], {}, [['收单', '商品'], ['收单'], []]],
])('stores several chosen values %s', async (_format, notice, options, expected) => {
  const form = reactive({ notice })
  const page = mountForm(
    useFormFields(form, [{ name: 'notice', kind: 'multiple', choices: ['收单', '商品'], ...options }]),
  )
  const [first, second] = page.findAll('[role=checkbox]')
  const storedValues = []
  // Starting with only the second choice, the taps add the first, remove the second and remove the
  // first. The first choice is added last but stored first, because the order of the choices
  // counts.
  for (const chip of [first!, second!, first!]) {
    await chip.trigger('click')
    // For the array format this keeps a reference. The three results can only differ if the field
    // assigns a new array each time instead of changing the old one.
    storedValues.push(form.notice)
  }
  expect(storedValues).toEqual(expected)
})

test('validates two fields in one row from left to right', () => {
  const form = reactive({ from: '', to: '' })
  // The inner array puts two fields into one row.
  const fields = useFormFields(form, [
    [
      { name: 'from', kind: 'number', required: '请填写期望薪资下限' },
      {
        name: 'to',
        required: '请填写期望薪资上限',
        // Both texts are compared as numbers, because as text 10000 would come before 9000. Equal
        // limits are allowed.
        check: (to) => Number(to) >= Number(form.from) || '请正确填写期望薪资',
      },
    ],
  ])
  // The inputs add up: the third one compares 800 with the 9000 from the second, and the last one
  // raises it to 9000.
  const results = [{}, { from: '9000' }, { to: '800' }, { to: '9000' }].map((input) => {
    Object.assign(form, input)
    // The toasts aren't reset between the inputs, so only the last call belongs to this check.
    return fields.check() || toast.mock.lastCall![0]
  })
  expect(results).toEqual(['请填写期望薪资下限', '请填写期望薪资上限', '请正确填写期望薪资', true])
})

test('changes the new form after a page has replaced the fields of visible rows', async () => {
  const createCardForm = () => reactive({ number: '' })
  // Both forms have a field with the same name, so Vue can reuse the visible row. A row that held
  // on to the first form would look right but write to the wrong object.
  const [firstForm, secondForm] = [createCardForm(), createCardForm()]
  const [firstFields, secondFields] = [firstForm, secondForm].map((form) =>
    useFormFields(form, [{ name: 'number', required: '请输入卡号' }]),
  )
  const fields = shallowRef(firstFields)
  const page = mount(defineComponent(() => () => h(FormRows as Component, { fields: fields.value })))
  fields.value = secondFields
  await flushPromises()
  await page.get('input').setValue('8600')
  expect([firstForm.number, secondForm.number]).toEqual(['', '8600'])
  // The error messages also belong to the new fields.
  await page.get('input').setValue('')
  secondFields!.check()
  await flushPromises()
  expect(page.get('.fault').text()).toBe('请输入卡号')
})

test('does not call `onBlur` of a field that loses the focus because another field takes it back', async () => {
  const leftFields: string[] = []
  // Returns an asynchronous handler that records the call and answers true for an empty field,
  // which brings the focus back.
  const requireText = (name: string) => async (text: string) => {
    leftFields.push(name)
    return !text
  }
  const fields = useFormFields(reactive({ child: '', father: '' }), [
    { name: 'child', onBlur: requireText('child') },
    { name: 'father', onBlur: requireText('father') },
  ])
  // Elements can only receive the focus while they are in the document, hence `attachTo`. The test
  // has to unmount the page at its end to remove it again.
  const page = mount(
    defineComponent(() => () => h(FormRows as Component, { fields })),
    { attachTo: document.body },
  )
  const [child, father] = page.findAll('input').map(({ element }) => element)
  child!.focus()
  // The child field is left empty, so it takes the focus back, and the equally empty father field
  // loses it. If that called its handler too, the two fields could pull the focus back and forth
  // endlessly.
  father!.focus()
  await flushPromises()
  expect(leftFields).toEqual(['child'])
  expect(document.activeElement).toBe(child)
  page.unmount()
})

test('moves the focus to the first error message, unless the user is typing', async () => {
  const fields = useFormFields(reactive({ name: '', phone: '' }), [
    { name: 'name', required: '请输入姓名' },
    { name: 'phone', required: '请输入手机号' },
  ])
  const page = mount(
    defineComponent(() => () => h('div', { class: 'lm-page' }, h(FormRows as Component, { fields }))),
    { attachTo: document.body },
  )
  // The focus in an input stands for a user who is typing, so the first `check` must leave it
  // there.
  page.get('input').element.focus()
  fields.check()
  await flushPromises()
  expect(document.activeElement).toBe(page.get('input').element)
  page.get('input').element.blur()
  // The errors are the same as before, but the focus must move this time because no input has it.
  fields.check()
  await flushPromises()
  expect(document.activeElement?.textContent).toBe('请输入姓名')
  page.unmount()
})

test('makes the form read-only during a review, and editable again afterwards', async () => {
  const status = ref(1)
  const form = reactive({ name: '半亩花店', kind: 2, day: '', photo: '/a.png', notice: '到店' })
  // `locked` is a function, so the fields can follow the status without being created again.
  const fields = useFormFields(
    form,
    [
      { name: 'name' },
      { name: 'kind', kind: 'choice', choices: [{ text: '花店', value: 2 }] },
      { name: 'day', kind: 'date' },
      { name: 'notice', kind: 'multiple', choices: ['到店'] },
      { name: 'photo', kind: 'picture' },
    ],
    { locked: () => status.value === 1 },
  )
  const page = mountForm(fields)
  // A locked choice still shows the text for its stored value 2.
  expect(page.text()).toContain('花店')
  // The selector covers text inputs, rows that open a picker, chips and buttons for deleting a
  // picture. None may exist while the form is locked, and later there are as many as fields.
  expect(page.findAll('input, .lm-row[role=button], [role=checkbox], [aria-label^=删除]')).toEqual([])
  status.value = 3
  await flushPromises()
  expect(page.findAll('input, .lm-row[role=button], [role=checkbox], [aria-label^=删除]')).toHaveLength(5)
})

test('accepts only digits in a PIN, up to its length', async () => {
  const form = reactive({ pin: '' })
  const page = mountForm(useFormFields(form, [{ name: 'pin', kind: 'pin', maxLength: 6 }]))
  await page.get('input').setValue('12a345')
  expect(form.pin).toBe('12345')
  // The seventh digit is cut off, and a toast that names the limit tells the user why.
  await page.get('input').setValue('1234567')
  expect(form.pin).toBe('123456')
  expect(toast).toHaveBeenCalledWith('密码最多设置6位数')
})

describe('linked choices', () => {
  // Both levels use the same values, as the server's categories do.
  const tree = [
    { text: '花', value: 1, children: [{ text: '种子', value: 2 }] },
    { text: '菜', value: 2, children: [{ text: '青菜', value: 1 }] },
  ]
  // Opens the picker and confirms it without turning a wheel, so the form receives whatever the
  // picker opened at.
  const openAndConfirmPicker = async (page: ReturnType<typeof mountForm>) => {
    await page.get('.lm-row').trigger('click')
    await flushPromises()
    await page.get('.van-picker__confirm').trigger('click')
    await flushPromises()
  }

  test('stores each level in a separate field, and opens the picker at the stored values', async () => {
    // The stored `'2'` is a string but the tree has the number 2. The two must match, and
    // confirming stores the number. The empty second level falls to the first child, 青菜.
    const form = reactive({ one: '2' as string | number, two: '' as string | number, title: '' })
    const onChoose = vi.fn()
    const page = mountForm(
      useFormFields(form, [{ name: ['one', 'two'], kind: 'choice', choices: async () => tree, onChoose }]),
    )
    await flushPromises()
    expect(page.text()).toContain('菜')
    await openAndConfirmPicker(page)
    expect(form).toMatchObject({ one: 2, two: 1 })
    // The handler gets one argument for each level.
    expect(onChoose.mock.lastCall!.map(({ text }) => text)).toEqual(['菜', '青菜'])
    expect(page.text()).toContain('菜-青菜')
  })

  test('stores only the last level in a single field, and shows its text once the choices have loaded', async () => {
    // The value 2 belongs to 菜 on the first level and to 种子 on the second. A single field holds
    // the last level, so it must show 种子.
    const form = reactive({ job: 2 })
    const choices = ref<typeof tree>([])
    const field = { name: 'job', kind: 'choice', choices: () => choices.value } as const
    const page = mountForm(useFormFields(form, [field]))
    expect(page.text()).toBe('请选择')
    const pageWithFallback = mountForm(useFormFields(form, [{ ...field, fallbackLabel: '育苗' }]))
    expect(pageWithFallback.text()).toBe('育苗')
    // Confirming a picker without choices must not clear the stored value.
    await openAndConfirmPicker(page)
    expect(form.job).toBe(2)
    choices.value = tree
    await flushPromises()
    expect(page.text()).toMatch(/^种子/)
    expect(pageWithFallback.text()).toMatch(/^种子/)
    const pageWithCategory = mountForm(useFormFields(form, [{ ...field, showAllLevels: true }]))
    expect(pageWithCategory.text()).toMatch(/^花-种子/)
  })

  test('retries loading the choices when the picker opens, and when the user taps the retry button', async () => {
    // The reply `undefined` stands for a failed request, as opposed to an empty list.
    const choices = vi.fn(async (): Promise<string[] | undefined> => undefined)
    const page = mountForm(useFormFields(reactive({ breed: '' }), [{ name: 'breed', kind: 'choice', choices }]))
    await flushPromises()
    await page.get('.lm-row').trigger('click')
    await flushPromises()
    // The first call came when the form was mounted, the second when the picker opened.
    expect(choices).toHaveBeenCalledTimes(2)
    // A failure must not be presented as a list without choices.
    expect(page.text()).not.toContain('暂无可选项')
    choices.mockResolvedValueOnce(['黄牛'])
    await page.get('.lm-empty button').trigger('click')
    await flushPromises()
    expect(page.text()).toContain('黄牛')
  })

  test('stores a region by the names of its levels', async () => {
    const form = reactive({ province: '', city: '', area: '' })
    const page = mountForm(useFormFields(form, [{ name: ['province', 'city', 'area'], kind: 'region' }]))
    await page.get('.lm-row').trigger('click')
    // The regions may take longer to load than `flushPromises` waits, so this polls until a
    // province is visible.
    await vi.waitFor(() => expect(page.text()).toContain('天津市'))
    await openAndConfirmPicker(page)
    expect(form).toEqual({ province: '北京市', city: '北京市', area: '东城区' })
  })

  test.each([
    [{ separator: ' ', districtFirst: true }, '北戴河区 秦皇岛市 河北省'],
    [{}, '河北省/秦皇岛市/北戴河区'],
  ] as const)('stores a region in a single field with the options %o', async (options, expected) => {
    const form = reactive({ address: '' })
    const opensAt = ['河北省', '秦皇岛市', '北戴河区']
    const page = mountForm(
      useFormFields(form, [{ name: 'address', kind: 'region', defaultRegion: opensAt, ...options }]),
    )
    await page.get('.lm-row').trigger('click')
    await vi.waitFor(() => expect(page.text()).toContain('天津市'))
    await openAndConfirmPicker(page)
    expect(form.address).toBe(expected)
    expect(page.text()).toContain(expected)
    // The picker now opens at the stored region instead of the default one.
    form.address = expected.replace('秦皇岛市', '唐山市').replace('北戴河区', '路南区')
    await openAndConfirmPicker(page)
    expect(form.address).toContain('唐山市')
  })
})

test('adds a blank subcategory to a business category without subcategories, in whatever order the replies arrive', async () => {
  const createReply = (...categories: object[]) => ({ code: 1, msg: categories, data: null }) as never
  const getClassify = vi.spyOn(api.user, 'index_getClassify').mockImplementation(async (params) => {
    if (params?.type === 0) return createReply({ id: 1, name: '粮油' }, { id: 2, name: '家政' })
    if (params?.classify_id === 2) return createReply()
    // The subcategories of the first category arrive after those of the second, yet the result
    // must keep the order of the categories.
    await new Promise((resolve) => setTimeout(resolve, 5))
    return createReply({ id: 11, name: '大米' })
  })
  expect(await loadBusinessCategories({ currentEditionOnly: false })).toEqual([
    { text: '粮油', value: 1, children: [{ text: '大米', value: 11 }] },
    { text: '家政', value: 2, children: [{ text: ' ', value: ' ' }] },
  ])
  // With `currentEditionOnly: false`, the parameter must be absent from the requests for
  // subcategories too.
  expect(getClassify.mock.calls.some(([params]) => 'app_type' in params!)).toBe(false)
})

test('ignores taps on a button until its handler has finished and a series of quick taps is over', async () => {
  vi.useFakeTimers()
  const onClick = vi.fn(() => new Promise<void>((resolve) => setTimeout(resolve, 150)))
  const button = mount(ActionButton, { props: { onClick }, slots: { default: '提交' } })
  // The taps come at 0, 250, 500 and 750 ms. The handler is done after 150 ms, but the later taps
  // are still ignored because each follows the previous one quickly. After a pause of 500 ms, the
  // tap at 1250 ms counts.
  for (const pause of [250, 250, 250, 500]) {
    await button.trigger('click')
    expect(onClick).toHaveBeenCalledOnce()
    await vi.advanceTimersByTimeAsync(pause)
  }
  await button.trigger('click')
  expect(onClick).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
})

test('ignores the second of two quick taps if another button has replaced the tapped one', async () => {
  vi.useFakeTimers()
  const onClickNext = vi.fn()
  const mountButton = (onClick: () => unknown) =>
    mount(ActionButton, { props: { onClick }, slots: { default: '未就诊' } })
  // This handler never finishes, so the button is still busy when it is removed.
  const firstButton = mountButton(() => new Promise(() => {}))
  await firstButton.trigger('click')
  firstButton.unmount()
  const nextButton = mountButton(onClickNext)
  await vi.advanceTimersByTimeAsync(400)
  await nextButton.trigger('click')
  expect(onClickNext).not.toHaveBeenCalled()
  // The first tap on the new button came after 400 ms and was ignored. This wait brings the second
  // one to 1500 ms.
  await vi.advanceTimersByTimeAsync(1100)
  await nextButton.trigger('click')
  expect(onClickNext).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test.each([
  ['accepts a tap on the next page at once if the user left before the reply', 1000, [], 1],
  ['ignores such a tap if rows may move because the next page reloads', 1000, ['refetch'], 0],
  ['ignores a second quick tap if the action itself opened the next page', 3000, [], 0],
] as const)('%s', async (_title, leaveTime, hooks, expectedCalls) => {
  vi.useFakeTimers()
  const onClickNext = vi.fn()
  const mountButton = (onClick: () => unknown) =>
    mount(ActionButton, { props: { onClick }, slots: { default: '保存' } })
  const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
  const openNextPage = () => {
    signalPageLeave()
    // Only `hooks` is filled in, as a map from a hook's name to its functions, so the cast hides
    // that the rest of a page is absent.
    stack.top = { hooks: new Map(hooks.map((name) => [name, new Set([onClickNext])])) } as unknown as Page
  }
  const pageChange = wait(leaveTime).then(openNextPage)
  // The action takes 3000 ms and also waits for the page change, so it never ends before the next
  // page is open. The tap follows 100 ms after its end.
  await mountButton(() => wait(3000).then(() => pageChange)).trigger('click')
  await vi.advanceTimersByTimeAsync(3100)
  await mountButton(onClickNext).trigger('click')
  expect(onClickNext).toHaveBeenCalledTimes(expectedCalls)
  await vi.advanceTimersByTimeAsync(1000)
  stack.top = undefined
  vi.useRealTimers()
})

test('accepts taps on the visible page when a busy button disappears from a page behind it', async () => {
  vi.useFakeTimers()
  const onClickVisible = vi.fn()
  const [listPage, visiblePage] = [{ hooks: new Map() }, { hooks: new Map() }] as unknown as Page[]
  const mountButton = (page: Page, onClick: () => unknown) =>
    mount(ActionButton, { props: { onClick }, global: { provide: { [pageKey as symbol]: page } } })
  // The buttons learn from the provided `pageKey` which page they belong to, and the list page is
  // on top at first.
  Object.assign(stack, { alive: [listPage, visiblePage], top: listPage })
  const busyButton = mountButton(listPage!, () => new Promise((resolve) => setTimeout(resolve, 1000)))
  await busyButton.trigger('click')
  signalPageLeave()
  stack.top = visiblePage
  await vi.advanceTimersByTimeAsync(900)
  // The button disappears after 900 ms, while its handler still runs until 1000 ms. Unlike in the
  // test with two buttons on the same page, this must not block the tap at 1100 ms.
  busyButton.unmount()
  await vi.advanceTimersByTimeAsync(200)
  await mountButton(visiblePage!, onClickVisible).trigger('click')
  expect(onClickVisible).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(1000)
  Object.assign(stack, { alive: [], top: undefined })
  vi.useRealTimers()
})
