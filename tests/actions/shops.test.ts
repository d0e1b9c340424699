import { expect } from 'vitest'
import { formatDate } from '@/components/form/formatDate'
import { fillInPurchaseOrder } from '../purchaseOrder.ts'
import { testActions, type Action } from './performAction.ts'
import { addPictures, chooseDayOfNextMonth } from './steps.ts'

const now = new Date()
const nextYear = now.getFullYear() + 1
const nextMonth = formatDate(new Date(now.getFullYear(), now.getMonth() + 1), 'YYYY-MM')

testActions([
  {
    title: 'deletes the fifth product of a shop',
    user: '周德海',
    page: 'pages/appmerchant/index/pdm/index_pdm',
    steps: [
      ['五谷礼盒', '删除'],
      ['确认删除', '删除'],
    ],
    sends: { '/api/good/GoodDel': { id: 2121 } },
    shows: ['糯米甜酒酿', '保供大米'],
    hides: ['五谷礼盒'],
  },
  ...(
    [
      ['address', 'alter-address', '店铺地址', 'merchant_address', '槐树街 66 号'],
      ['phone number', 'alter-phone', '服务电话', 'customer_phone', '13900000066'],
      ['discount for products', 'alter-spzk', '折扣', 'merchant_good_discount', '88'],
      ['discount for QR code payments', 'alter-jhsd', '折扣', 'merchant_us_card_issuing', '95'],
    ] as const
  ).map(([detail, page, label, fieldName, value]): Action => ({
    title: `saves a shop's new ${detail}`,
    user: '周德海',
    page: `pages/appmerchant/mine/${page}`,
    steps: [{ [label]: value }, '保存'],
    errorMessage: '保存失败',
    sends: { '/api/merchant/MerchantEditor': { id: 11, [fieldName]: value } },
  })),
  {
    title: "publishes a shop's freight order, and keeps only the shop's phone number for the next order",
    user: '周德海',
    page: 'pages/appmerchant/index/order/create-order',
    steps: [
      {
        货物名称: '一季稻',
        货物包装: '编织袋',
        货物重量: '3 吨',
        发货人: '小周',
        发货地址: '桑溪镇粮站 2 号库',
        收货人: '秦素芬',
        收货人电话: '13900000022',
        收货人地址: '石桥镇新码头 1 号',
        预计发货时间: `${nextYear}/03/05`,
        要求到货时间: `${nextYear}/03/06`,
        车辆要求: '厢式',
        仓储物流费: '480',
        卸货时间: `${nextYear}/03/07`,
        备注: '怕潮',
      },
      '提交',
    ],
    sends: {
      '/api/door/upSelfOrderData': {
        merchant_user_phone: '13800000002',
        goods_name: '一季稻',
        descc: '编织袋',
        weight: '3 吨',
        merchant_name: '小周',
        send_address: '桑溪镇粮站 2 号库',
        get_user_name: '秦素芬',
        get_user_phone: '13900000022',
        get_user_address: '石桥镇新码头 1 号',
        fahuo_timea: `${nextYear}-03-05`,
        daohuo_time: `${nextYear}-03-06`,
        cheliangyaoqiu: '厢式',
        postage: '480',
        xiehuoshijian: `${nextYear}-03-07`,
        beizhu: '怕潮',
      },
    },
    shows: [['发货人电话', '13800000002']],
    hides: [`${nextYear}-03-05`],
  },
  {
    title: 'deletes the second employee of a shop',
    user: '周德海',
    page: 'pages/appmerchant/index/wfm/index-wfm',
    steps: [
      ['何老师', '删除'],
      ['确认删除该员工吗?', '删除'],
    ],
    sends: { '/api/run_order/delStaff': { id: 2 } },
    shows: ['小满'],
    hides: ['何老师'],
  },
  {
    title: 'replaces the second admin of a farm',
    user: '吴春生',
    page: 'pages/guanliyuan/manage',
    query: { list: 0 },
    steps: ['吴小满', { 姓名: '孟小川', 电话: '13900000042' }, '保存'],
    sends: { '/api/niu/editManager': { id: '2', boss_name: '孟小川', phone: '13900000042' } },
    shows: ['田有根', '孟小川'],
    hides: ['吴小满'],
  },
  {
    title: "replaces a farm's vet",
    user: '吴春生',
    page: 'pages/guanliyuan/manage',
    query: { list: 1 },
    steps: ['苏半夏', { 姓名: '孟远山', 电话: '13800000013' }, '保存'],
    sends: { '/api/niu/editShouyi': { id: '1', shouyi_name: '孟远山', shouyi_phone: '13800000013' } },
    shows: ['13800000013'],
    hides: ['苏半夏'],
  },
  {
    title: 'publishes a notice about a cattle transport, with both addresses and dates',
    user: '吴春生',
    page: 'pages/buysellcattle/transport',
    steps: [
      {
        发货地址: '重庆市/重庆市/江津区',
        收货地址: '四川省/泸州市/泸县',
        详细地址: ['桑溪镇吴家牛场', '福集镇龙脑路 6 号'],
        货物名称: '活牛',
        请输入数量: '12',
        规格: '600 斤',
        其他: '要有护栏',
      },
      chooseDayOfNextMonth('发货时间', 5),
      chooseDayOfNextMonth('交货时间', 16),
      addPictures(1),
      '确认发布',
    ],
    sends: {
      '/api/information/addYunshu': {
        province: '重庆市',
        city: '重庆市',
        area: '江津区',
        address_detail: '桑溪镇吴家牛场',
        to_province: '四川省',
        to_city: '泸州市',
        to_area: '泸县',
        to_address_detail: '福集镇龙脑路 6 号',
        pinzhong: '活牛',
        timeb: `${nextMonth}-05`,
        time: `${nextMonth}-16`,
        num: '12',
        weight: '600 斤',
        imgs: expect.stringMatching(/^\/app\/\w+\.png$/),
        content: '要有护栏',
      },
    },
  },
  {
    title: 'creates a purchase order with the chosen places, lorry and logistics company',
    user: '吴春生',
    page: 'pages/buysellcattle/procurement/procurementForm',
    steps: [
      (phone) => fillInPurchaseOrder(phone, 'DJ-11'),
      {
        乙方发货地点: '四川省/泸州市/泸县',
        甲方指定到岸地点: '重庆市/重庆市/江津区',
        承运车辆要求: '5米2',
        车辆配置: '高栏',
        物流公司: '石桥牲畜运输队',
        溯源芯片类型: '高精',
        运费支付方式: '回单结',
      },
      '创建',
      ['确认创建?', '创建'],
    ],
    sends: {
      '/api/niu/addcaigou': expect.objectContaining({
        hetong_num: 'DJ-11',
        fahuodidian: '四川省泸州市泸县',
        shouhuodidian: '重庆市重庆市江津区',
        car: '5米2',
        peizhi: '高栏',
        zaizhong: '2.0～6.0吨',
        wuliu_mer_name: '石桥牲畜运输队',
        caigou_need_xinpian: '1',
        caigou_pay_type: '回单结',
      }),
    },
    shows: ['创建成功'],
  },
])
