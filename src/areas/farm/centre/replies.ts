import type { Numeric } from '@/common/numeric'

/** A farm admin, who manages the farm for its owner. */
export interface FarmFeeder {
  id?: number
  boss_name?: string
  phone?: string
}

/** The farm's vet. If the farm has no vet, the name is an empty string. */
export interface FarmVet {
  id?: number
  shouyi_name?: string
  shouyi_phone?: string
}

declare module '@/api/replies' {
  interface Replies {
    'manage.getSiliaolist': FarmFeeder[] | null
    'manage.shouyiList': FarmVet | null
    'manage.addmanager': null
    'manage.editmanager': null
    'manage.delManage': null
    'manage.editShouyi': null
    'cattel.applyLoanNiu': null
  }

  interface RequestParams {
    'manage.delManage': { id: Numeric }
    'manage.editShouyi': { shouyi_name: string; shouyi_phone: string; id?: Numeric }
    'manage.addmanager': { boss_name: string; phone: string }
    'manage.editmanager': { id: Numeric; boss_name: string; phone: string }
    'cattel.applyLoanNiu': {
      loan_name: string
      loan_mobile: string
      loan_money: string
      loan_a: string
      loan_b: string
      loan_c: string
      loan_d: string
      loan_e: string
      loan_f: string
      loan_g: string
      loan_h: string
    }
  }
}
