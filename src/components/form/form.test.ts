import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, describe, expect, test, vi } from 'vitest'
import { defineComponent, h, reactive, ref, type Component } from 'vue'
import { api } from '@/api'
import { signalPageLeave } from '@/common/overlays'
import { hasLength, isIdCard, isMobileNumber, isMoney } from '@/common/checks'
import { pageKey } from '@/runtime/page'
import { stack, type Page } from '@/runtime/stack'
import ActionButton from './ActionButton.vue'
import { loadBusinessCategories } from './loadBusinessCategories'
import { useFormFields, type FormFields } from './useFormFields'
import FormRows from './FormRows.vue'

const toast = vi.hoisted(() => vi.fn())
vi.mock('@/common/feedback', () => ({ toast }))
afterEach(() => toast.mockReset())

const draw = <Form extends object>(fields: FormFields<Form>) =>
  mount(defineComponent(() => () => h(FormRows as Component, { fields })))

describe('checks', () => {
  const form = reactive({ type: 1, name: '', phone: '', address: '', detail: '' })
  const fields = useFormFields(form, [
    { name: 'name', label: '姓名', required: '请输入名称' },
    {
      name: 'phone',
      kind: 'phone',
      required: '手机号不能为空',
      check: (text) => isMobileNumber(text) || '手机号要 11 位',
    },
    { name: 'address', kind: 'region', required: '请选择地区', when: () => form.type === 2 },
    { name: 'detail', required: '请填写详细地址', check: hasLength(2, 100) },
  ])

  test('the first that fails is said, and what is hidden is not asked for', () => {
    const said = (change: Partial<typeof form>, ...names: ('address' | 'detail')[]) => {
      Object.assign(form, change)
      toast.mockReset()
      return fields.check(...names) || toast.mock.calls
    }
    expect(said({})).toEqual([['请输入名称']])
    expect(said({ name: '林小满' })).toEqual([['手机号不能为空']])
    expect(said({ phone: '1380000000' })).toEqual([['手机号要 11 位']])
    expect(said({ phone: '13800000001', detail: '家' })).toEqual([['请填写详细地址']])
    expect(said({ detail: '20 号二楼' })).toBe(true)
    expect(said({ type: 2 })).toEqual([['请选择地区']])
    expect(said({ detail: '' }, 'detail', 'address')).toEqual([['请填写详细地址']])
  })

  test('all that is wrong stands beside its field until that changes', async () => {
    Object.assign(form, { type: 1, name: '', phone: '138', detail: '' })
    const page = draw(fields)
    fields.check()
    await flushPromises()
    const marks = () => page.findAll('.fault').map((mark) => mark.text())
    expect(marks()).toEqual(['请输入名称', '手机号要 11 位', '请填写详细地址'])
    await page.get('input').setValue('林')
    expect(marks()).toEqual(['手机号要 11 位', '请填写详细地址'])
  })

  test.each([
    [isMobileNumber, ['13800000001', '16600000001'], ['12800000001', '1380000000', '138000000012']],
    [isMoney, ['0.5', '12', '12.34', '5.'], ['0', '1.234', '-1', '.', '十']],
    [isIdCard, ['11010519491231002X', '11010519491231002x'], ['110105194912310021', '110105194913310020', '']],
  ])('%o', (rule, right, wrong) => {
    expect(right.filter(rule)).toEqual(right)
    expect(wrong.filter(rule)).toEqual([])
  })
})

test('numbers are cleaned while they are typed', async () => {
  const form = reactive({ price: '', phone: '', card: '' })
  const page = draw(
    useFormFields(form, [
      { name: 'price', kind: 'money' },
      { name: 'phone', kind: 'phone' },
      { name: 'card', kind: 'digits' },
    ]),
  )
  const [price, phone, card] = page.findAll('input')
  await price!.setValue('¥12.5.678')
  await phone!.setValue('\u202a+86 138-0000-０００1\u202c')
  await card!.setValue('６２２８.4804 0256')
  expect(form).toEqual({ price: '12.56', phone: '13800000001', card: '622848040256' })
  await price!.setValue('１2。５㎡')
  expect(form.price).toBe('12.5')
  // The keyboard would add the digit again to one that had replaced it.
  price!.element.value = '３'
  await price!.trigger('input', { isComposing: true })
  expect(price!.element.value).toBe('３')
  await price!.trigger('compositionend')
  expect(form.price).toBe('3')
  await price!.setValue('12.56')
  await price!.setValue('12.56x')
  expect(price!.element.value).toBe('12.56')
})

test('right before a day ends, the wheels open at the first time that can be chosen', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 31, 23, 55) })
  const form = reactive({ time: '' })
  const page = draw(useFormFields(form, [{ name: 'time', kind: 'dateTime', minDate: new Date(2027, 0, 1, 0, 5) }]))
  await page.get('.lm-row').trigger('click')
  for (let wheels = 0; wheels < 2; wheels++) {
    await flushPromises()
    await page.get('.van-picker__confirm').trigger('click')
  }
  await flushPromises()
  vi.useRealTimers()
  expect(form.time).toBe('2027-01-01 00:05')
})

test.each([
  ['in the order of the list', '商品', {}, ['收单/商品', '收单', '']],
  ['with a sign of their own between', '商品', { separator: '|' }, ['收单|商品', '收单', '']],
  ['as a list', ['商品'], {}, [['收单', '商品'], ['收单'], []]],
])('several choices are kept %s', async (_how, notice, options, expected) => {
  const form = reactive({ notice })
  const page = draw(useFormFields(form, [{ name: 'notice', kind: 'multiple', choices: ['收单', '商品'], ...options }]))
  const [first, second] = page.findAll('[role=checkbox]')
  const kept = []
  for (const chip of [first!, second!, first!]) {
    await chip.trigger('click')
    kept.push(form.notice)
  }
  expect(kept).toEqual(expected)
})

test('two fields in one row are checked one after the other', () => {
  const form = reactive({ from: '', to: '' })
  const fields = useFormFields(form, [
    [
      { name: 'from', kind: 'number', required: '请填写期望薪资下限' },
      {
        name: 'to',
        required: '请填写期望薪资上限',
        check: (to) => Number(to) >= Number(form.from) || '请正确填写期望薪资',
      },
    ],
  ])
  const said = [{}, { from: '9000' }, { to: '800' }, { to: '9000' }].map((change) => {
    Object.assign(form, change)
    return fields.check() || toast.mock.lastCall![0]
  })
  expect(said).toEqual(['请填写期望薪资下限', '请填写期望薪资上限', '请正确填写期望薪资', true])
})

test('whoever is taken back to a field is not asked about the one he leaves for it', async () => {
  const asked: string[] = []
  const onLeave = (name: string) => async (text: string) => {
    asked.push(name)
    return !text
  }
  const fields = useFormFields(reactive({ child: '', father: '' }), [
    { name: 'child', onBlur: onLeave('child') },
    { name: 'father', onBlur: onLeave('father') },
  ])
  const page = mount(
    defineComponent(() => () => h(FormRows as Component, { fields })),
    { attachTo: document.body },
  )
  const [child, father] = page.findAll('input').map(({ element }) => element)
  child!.focus()
  father!.focus()
  await flushPromises()
  expect(asked).toEqual(['child'])
  expect(document.activeElement).toBe(child)
  page.unmount()
})

test('a form under review is only shown, and open again afterwards', async () => {
  const status = ref(1)
  const form = reactive({ name: '半亩花店', kind: 2, day: '', photo: '/a.png', notice: '到店' })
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
  const page = draw(fields)
  expect(page.text()).toContain('花店')
  expect(page.findAll('input, .lm-row[role=button], [role=checkbox], [aria-label^=删除]')).toEqual([])
  status.value = 3
  await flushPromises()
  expect(page.findAll('input, .lm-row[role=button], [role=checkbox], [aria-label^=删除]')).toHaveLength(5)
})

test('a secret takes digits only, and no more than it has', async () => {
  const form = reactive({ pin: '' })
  const page = draw(useFormFields(form, [{ name: 'pin', kind: 'pin', maxLength: 6 }]))
  await page.get('input').setValue('12a345')
  expect(form.pin).toBe('12345')
  await page.get('input').setValue('1234567')
  expect(form.pin).toBe('123456')
  expect(toast).toHaveBeenCalledWith('密码最多设置6位数')
})

describe('linked choices', () => {
  // Both levels count from 1, as the server's categories do.
  const tree = [
    { text: '花', value: 1, children: [{ text: '种子', value: 2 }] },
    { text: '菜', value: 2, children: [{ text: '青菜', value: 1 }] },
  ]
  const confirm = async (page: ReturnType<typeof draw>) => {
    await page.get('.lm-row').trigger('click')
    await flushPromises()
    await page.get('.van-picker__confirm').trigger('click')
    await flushPromises()
  }

  test('each level goes to its own field, and what is kept is shown and opened at', async () => {
    const form = reactive({ one: '2' as string | number, two: '' as string | number, title: '' })
    const picked = vi.fn()
    const page = draw(
      useFormFields(form, [{ name: ['one', 'two'], kind: 'choice', choices: async () => tree, onChoose: picked }]),
    )
    await flushPromises()
    expect(page.text()).toContain('菜')
    await confirm(page)
    expect(form).toMatchObject({ one: 2, two: 1 })
    expect(picked.mock.lastCall!.map(({ text }) => text)).toEqual(['菜', '青菜'])
    expect(page.text()).toContain('菜-青菜')
  })

  test('one field keeps the last level, and follows a list that comes later', async () => {
    const form = reactive({ job: 2 })
    const offered = ref<typeof tree>([])
    const field = { name: 'job', kind: 'choice', choices: () => offered.value } as const
    const page = draw(useFormFields(form, [field]))
    expect(page.text()).toBe('请选择')
    const named = draw(useFormFields(form, [{ ...field, fallbackLabel: '育苗' }]))
    expect(named.text()).toBe('育苗')
    await confirm(page)
    expect(form.job).toBe(2)
    offered.value = tree
    await flushPromises()
    expect(page.text()).toMatch(/^种子/)
    expect(named.text()).toMatch(/^种子/)
  })

  test('choices that failed to come are asked for again, at the next opening and by a button', async () => {
    const choices = vi.fn(async (): Promise<string[] | undefined> => undefined)
    const page = draw(useFormFields(reactive({ breed: '' }), [{ name: 'breed', kind: 'choice', choices }]))
    await flushPromises()
    await page.get('.lm-row').trigger('click')
    await flushPromises()
    expect(choices).toHaveBeenCalledTimes(2)
    expect(page.text()).not.toContain('没有可以选的')
    choices.mockResolvedValueOnce(['黄牛'])
    await page.get('.lm-empty button').trigger('click')
    await flushPromises()
    expect(page.text()).toContain('黄牛')
  })

  test('a region is kept by its names', async () => {
    const form = reactive({ province: '', city: '', area: '' })
    const page = draw(useFormFields(form, [{ name: ['province', 'city', 'area'], kind: 'region' }]))
    await page.get('.lm-row').trigger('click')
    await vi.waitFor(() => expect(page.text()).toContain('天津市'))
    await confirm(page)
    expect(form).toEqual({ province: '北京市', city: '北京市', area: '东城区' })
  })

  test.each([
    [{ separator: ' ', districtFirst: true }, '北戴河区 秦皇岛市 河北省'],
    [{}, '河北省/秦皇岛市/北戴河区'],
  ] as const)('a region in one field: %o', async (options, expected) => {
    const form = reactive({ address: '' })
    const opensAt = ['河北省', '秦皇岛市', '北戴河区']
    const page = draw(useFormFields(form, [{ name: 'address', kind: 'region', opensAt, ...options }]))
    await page.get('.lm-row').trigger('click')
    await vi.waitFor(() => expect(page.text()).toContain('天津市'))
    await confirm(page)
    expect(form.address).toBe(expected)
    expect(page.text()).toContain(expected)
    // It opens there again, not where it opens when nothing is chosen.
    form.address = expected.replace('秦皇岛市', '唐山市').replace('北戴河区', '路南区')
    await confirm(page)
    expect(form.address).toContain('唐山市')
  })
})

test('a business class without parts is chosen by a blank one, wherever its answer comes', async () => {
  const answer = (...rows: object[]) => ({ code: 1, msg: rows, data: null }) as never
  const getClassify = vi.spyOn(api.user, 'index_getClassify').mockImplementation(async (params) => {
    if (params?.type === 0) return answer({ id: 1, name: '粮油' }, { id: 2, name: '家政' })
    if (params?.classify_id === 2) return answer()
    await new Promise((done) => setTimeout(done, 5))
    return answer({ id: 11, name: '大米' })
  })
  expect(await loadBusinessCategories({ ofEdition: false })).toEqual([
    { text: '粮油', value: 1, children: [{ text: '大米', value: 11 }] },
    { text: '家政', value: 2, children: [{ text: ' ', value: ' ' }] },
  ])
  expect(getClassify.mock.calls.some(([params]) => 'app_type' in params!)).toBe(false)
})

test('a button is held until what it started is done, and until a burst of taps is over', async () => {
  vi.useFakeTimers()
  const press = vi.fn(() => new Promise<void>((done) => setTimeout(done, 150)))
  const button = mount(ActionButton, { props: { onClick: press }, slots: { default: '提交' } })
  for (const later of [250, 250, 250, 500]) {
    await button.trigger('click')
    expect(press).toHaveBeenCalledOnce()
    await vi.advanceTimersByTimeAsync(later)
  }
  await button.trigger('click')
  expect(press).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
})

test('the second of two quick taps is not for the button that has taken the place of a busy one', async () => {
  vi.useFakeTimers()
  const press = vi.fn()
  const draw = (onClick: () => unknown) => mount(ActionButton, { props: { onClick }, slots: { default: '未就诊' } })
  const first = draw(() => new Promise(() => {}))
  await first.trigger('click')
  first.unmount()
  const next = draw(press)
  await vi.advanceTimersByTimeAsync(400)
  await next.trigger('click')
  expect(press).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1100)
  await next.trigger('click')
  expect(press).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test.each([
  ['has left the page before the answer came can tap where he is then', 1000, [], 1],
  ['finds rows there that may move cannot yet', 1000, ['refetch'], 0],
  ['is led on by the deed itself may be at his second tap', 3000, [], 0],
] as const)('who %s', async (_name, leaves, hooks, taken) => {
  vi.useFakeTimers()
  const press = vi.fn()
  const draw = (onClick: () => unknown) => mount(ActionButton, { props: { onClick }, slots: { default: '保存' } })
  const after = (ms: number) => new Promise((done) => setTimeout(done, ms))
  const goOn = () => {
    signalPageLeave()
    stack.top = { hooks: new Map(hooks.map((name) => [name, new Set([press])])) } as unknown as Page
  }
  const gone = after(leaves).then(goOn)
  await draw(() => after(3000).then(() => gone)).trigger('click')
  await vi.advanceTimersByTimeAsync(3100)
  await draw(press).trigger('click')
  expect(press).toHaveBeenCalledTimes(taken)
  await vi.advanceTimersByTimeAsync(1000)
  stack.top = undefined
  vi.useRealTimers()
})

test('a row that goes behind another page leaves the buttons of that one alone', async () => {
  vi.useFakeTimers()
  const press = vi.fn()
  const [list, other] = [{ hooks: new Map() }, { hooks: new Map() }] as unknown as Page[]
  const draw = (page: Page, onClick: () => unknown) =>
    mount(ActionButton, { props: { onClick }, global: { provide: { [pageKey as symbol]: page } } })
  Object.assign(stack, { alive: [list, other], top: list })
  const row = draw(list!, () => new Promise((done) => setTimeout(done, 1000)))
  await row.trigger('click')
  signalPageLeave()
  stack.top = other
  await vi.advanceTimersByTimeAsync(900)
  row.unmount()
  await vi.advanceTimersByTimeAsync(200)
  await draw(other!, press).trigger('click')
  expect(press).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(1000)
  Object.assign(stack, { alive: [], top: undefined })
  vi.useRealTimers()
})
