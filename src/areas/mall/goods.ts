import { toYuan } from '@/common/money'

/** A goods of the platform mall as lists carry it. */
export interface MallGoodsRow {
  id?: number
  third_id?: number
  /** 1 from a supplier, 2 the platform's own. */
  type?: number
  /** JSON text of `MallGoodsData`. */
  api_data?: string
  /** Resale margin in percent. */
  profit?: number
  sale?: number
  thirdGoods?: { sale?: number } | null
}

/** Prices are whole cents. */
interface MallGoodsData {
  cover?: string
  title?: string
  guide_price?: number
  agreement_price?: number
}

function read(text: string | undefined): MallGoodsData {
  try {
    return (JSON.parse(text ?? '') as MallGoodsData | null) ?? {}
  } catch {
    return {}
  }
}

/** What a list shows of a goods, at the price for buyers or the one for people who resell. */
export function showMallGoods(row: MallGoodsRow, resale: boolean) {
  const { cover, title, guide_price, agreement_price } = read(row.api_data)
  const agreed = Number(agreement_price) || 0
  const cents = resale ? agreed + (agreed * (Number(row.profit) || 0)) / 100 : Number(guide_price) || 0
  return {
    id: (Number(row.type) === 1 ? row.third_id : row.id) ?? row.id,
    type: row.type,
    cover,
    title,
    price: toYuan(cents),
    sold: row.thirdGoods?.sale ?? row.sale ?? 0,
  }
}
