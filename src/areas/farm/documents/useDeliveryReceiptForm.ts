import { computed, reactive, shallowRef, watch } from 'vue'
import { api } from '@/api'
import { arrayOrEmpty, toText } from '@/common/coerce'
import { isSameNumber } from '@/common/numeric'
import { useFormFields } from '@/components/form/useFormFields'
import { persist } from '@/runtime/persist'
import { createAgreementFields, createProductFields, emptyDocument, supplierFields } from './documentFields'
import { toFinancialNumerals } from './toFinancialNumerals'
import type { TradeDocument } from './tradeDocument'

const emptyReceipt = {
  caigou_id: '' as string | number,
  ...emptyDocument,
  yunfei: '',
  shji_yunfei: '',
  weiyuejin: '',
  weiyue_descc: '',
  shiji_jine: '',
  big_shiji_jine: '',
}
type DeliveryReceipt = typeof emptyReceipt

/** Provides the form for a delivery receipt, which states what the buyer has received and how much they will pay. */
export function useDeliveryReceiptForm() {
  const currentReceipt = shallowRef<DeliveryReceipt>(reactive({ ...emptyReceipt }))
  // Only persist the receipt that is currently in the form.
  persist({
    get receipt() {
      return currentReceipt.value
    },
    set receipt(restored) {
      Object.assign(currentReceipt.value, restored)
    },
  })

  /**
   * One receipt per purchase order, prefilled from the order. Receipts keep their input if the user switches between
   * orders.
   */
  const drafts = shallowRef<(DeliveryReceipt & TradeDocument)[]>()

  async function loadDrafts() {
    const { code, data: purchaseOrders } = await api.cattel.mycaigoulistbefore({})
    if (code !== 1) return undefined
    drafts.value = arrayOrEmpty(purchaseOrders).map((order) =>
      reactive({ ...emptyReceipt, ...order } as DeliveryReceipt & TradeDocument),
    )
    // The picker never shows this empty list, because it calls `choices` again when `drafts` changes.
    return []
  }

  function choosePurchaseOrder(orderId: string | number) {
    const draft = drafts.value?.find(({ id }) => isSameNumber(id, orderId))
    if (draft) currentReceipt.value = draft
    currentReceipt.value.caigou_id = orderId
  }

  watch(
    () => [currentReceipt.value, currentReceipt.value.shiji_jine] as const,
    ([receipt, finalPrice], [previousReceipt]) => {
      // Don't convert the price after a switch to another receipt, which may already have its own numerals.
      if (receipt === previousReceipt) receipt.big_shiji_jine = toFinancialNumerals(toText(finalPrice))
    },
  )

  const fields = computed(() => {
    const receipt = currentReceipt.value
    return useFormFields(receipt, [
      {
        name: 'caigou_id',
        label: '采购单选择',
        kind: 'choice',
        placeholder: '请选择采购单',
        choices: () =>
          drafts.value?.map(({ id = '', hetong_num, order_num }) => ({
            value: id,
            // `hetong_num` is the number of the printed copy, which not every order has.
            text: toText(hetong_num) || toText(order_num),
          })) ?? loadDrafts(),
        get fallbackLabel() {
          return toText(receipt.hetong_num)
        },
        onChoose: ({ value }) => choosePurchaseOrder(value),
      },
      ...createAgreementFields('本函'),
      '双方',
      {
        name: 'merchant_name',
        label: '甲方(需求方)',
        kind: 'textarea',
        markRequired: true,
        placeholder: '请输入甲方(需求方)',
      },
      { name: 'merchant_user', label: '甲方制表人', markRequired: true, placeholder: '请输入甲方制表人' },
      { name: 'merchant_user_phone', label: '甲方电话', markRequired: true, placeholder: '请输入甲方电话' },
      ...supplierFields,
      ...createProductFields({ name: 'shuliang', label: '数量(单位)', markRequired: true, placeholder: '请输入数量' }),
      '到岸',
      {
        name: 'jiaohuoriqi',
        label: '货物实际到岸时间',
        kind: 'date',
        markRequired: true,
        placeholder: '请选择货物实际到岸时间',
      },
      {
        name: 'shouhuodidian',
        label: '甲方指定到岸地点',
        kind: 'textarea',
        markRequired: true,
        placeholder: '请输入甲方指定到岸地点',
      },
      {
        name: 'fahuodidian',
        label: '乙方发货地点',
        kind: 'textarea',
        markRequired: true,
        placeholder: '请输入乙方发货地点',
      },
      '结算',
      { name: 'weiyuejin', label: '增加或减少违约金额(元)', placeholder: '请输入违约金额(元)' },
      { name: 'weiyue_descc', label: '违约事项', kind: 'textarea', placeholder: '请输入违约事项' },
      { name: 'yunfei', label: '预估运费(元)', markRequired: true, placeholder: '请输入预估运费(元)' },
      { name: 'shji_yunfei', label: '实际运费(元)', markRequired: true, placeholder: '请输入实际运费(元)' },
      {
        name: 'shiji_jine',
        label: '实际结算货款总金额(元)',
        markRequired: true,
        placeholder: '请输入实际结算货款总金额(元)',
      },
      {
        name: 'big_shiji_jine',
        label: '实际结算货款总金额(大写)',
        kind: 'textarea',
        markRequired: true,
        placeholder: '请输入实际结算货款总金额(大写)',
      },
    ])
  })
  return { fields, getRequestParams: () => ({ ...currentReceipt.value }) }
}
