import { api } from '@/api'
import { timeFMD } from '@/common/time'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import { useAsyncData } from '@/components/show/useAsyncData'
import { EpidemicCaseStatus } from './epidemicCaseStatus'
import type { EpidemicCaseRecord } from './replies'

declare module '@/runtime/events' {
  interface AppEvents {
    /** Emitted after the staff have recorded a person's hospital visit. The payload is the ID of the person's case. */
    caseTreated: string | undefined
  }
}

const { unchecked, normalTemperature, highTemperature, treatedInHospital, notTreated } = EpidemicCaseStatus

/** Labels for the status of a case, in the order of the tabs above the list. */
export const caseStatusLabels = {
  [unchecked]: '待处理',
  [normalTemperature]: '复核后体温正常',
  [highTemperature]: '复核后体温异常',
  [treatedInHospital]: '已就诊',
  [notTreated]: '未就诊',
}

export const useEpidemicCase = (caseId: string | undefined) =>
  useAsyncData(() => api.epidemic.epidemicDetail({ id: caseId }), { reloadOnShow: true })

/** Content of the page for a case, which depends on the status of the case. */
interface CaseStatusView {
  /** File name of the picture without its extension: `twzc` means a normal temperature, `twyc` a high one. */
  picture: string
  lines: string[]
  getDetailRows?: (epidemicCase: EpidemicCaseRecord) => KeyValueRow[]
  /** Buttons that set a new status. */
  buttons?: readonly (readonly [text: string, newStatus: number])[]
}

const checkInstructions = ['请核实该异常人员体温，', '若体温异常请督促其尽快到医院发热门诊']
/** Returns the date of the second temperature measurement, as a row for the `KeyValues` component. */
const getTemperatureCheckRows = ({ verify_time }: EpidemicCaseRecord): KeyValueRow[] => [
  ['核验时间', verify_time && timeFMD(verify_time)],
]

export const caseStatusViews: Record<string, CaseStatusView> = {
  [unchecked]: {
    picture: 'warning',
    lines: checkInstructions,
    buttons: [
      ['体温正常', normalTemperature],
      ['体温异常', highTemperature],
    ],
  },
  [normalTemperature]: {
    picture: 'twzc',
    lines: ['经体温核验，该人员体温正常'],
    getDetailRows: getTemperatureCheckRows,
  },
  [highTemperature]: {
    picture: 'twyc',
    lines: ['经体温核验，该人员体温异常，', '已督促其尽快到医院发热门诊就诊'],
    getDetailRows: getTemperatureCheckRows,
    buttons: [
      ['未就诊', notTreated],
      ['已就诊', treatedInHospital],
    ],
  },
  [treatedInHospital]: {
    picture: 'twyc',
    lines: ['就诊状态：已就诊'],
    getDetailRows: ({ treat_time, treat_hospital, treat_result }) => [
      ['就诊时间：', treat_time],
      ['就诊医院：', treat_hospital],
      ['就诊结果：', treat_result],
    ],
  },
  [notTreated]: {
    picture: 'twyc',
    lines: [...checkInstructions, '就诊状态：未就诊'],
    buttons: [['再次处置', unchecked]],
  },
}

/** Returns the text message that asks a person with a high temperature to see a doctor at a hospital. */
export const getHospitalReminderText = ({ time, temperature }: EpidemicCaseRecord) =>
  `于${time ?? ''}，在Ilvaro区行政中心食堂检测到你的体温达到${temperature ?? ''}℃，已超出正常范围，为了你和他人的安全，请在近期前往医院`
