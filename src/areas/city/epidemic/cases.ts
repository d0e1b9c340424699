import { api } from '@/api'
import { timeFMD } from '@/common/time'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { KeyValueRow } from '@/components/show/KeyValues.vue'
import type { EpidemicCaseRecord } from './replies'

declare module '@/runtime/events' {
  interface AppEvents {
    /** A visit at the hospital was recorded for the case with this id. */
    caseTreated: string | undefined
  }
}

/** How far a case is, in the order of the tabs. */
export const caseStates = { 1: '待处理', 2: '复核后体温正常', 3: '复核后体温异常', 4: '已就诊', 5: '未就诊' }

export const useCase = (id: string | undefined) => useAsyncData(() => api.epidemic.epidemicDetail({ id }))

interface Outcome {
  picture: string
  lines: string[]
  facts?: (one: EpidemicCaseRecord) => KeyValueRow[]
  /** What can be recorded next: the words on the button, and the state it leads to. */
  next?: readonly (readonly [text: string, status: number])[]
}

const check = ['请核实该异常人员体温，', '若体温异常请督促其尽快到医院发热门诊']
const checked = ({ verify_time }: EpidemicCaseRecord): KeyValueRow[] => [
  ['核验时间', verify_time && timeFMD(verify_time)],
]

export const outcomes: Record<string, Outcome> = {
  1: {
    picture: 'warning',
    lines: check,
    next: [
      ['体温正常', 2],
      ['体温异常', 3],
    ],
  },
  2: { picture: 'twzc', lines: ['经体温核验，该人员体温正常'], facts: checked },
  3: {
    picture: 'twyc',
    lines: ['经体温核验，该人员体温异常，', '已督促其尽快到医院发热门诊就诊'],
    facts: checked,
    next: [
      ['未就诊', 5],
      ['已就诊', 4],
    ],
  },
  4: {
    picture: 'twyc',
    lines: ['就诊状态：已就诊'],
    facts: ({ treat_time, treat_hospital, treat_result }) => [
      ['就诊时间：', treat_time],
      ['就诊医院：', treat_hospital],
      ['就诊结果：', treat_result],
    ],
  },
  5: { picture: 'twyc', lines: [...check, '就诊状态：未就诊'], next: [['再次处置', 1]] },
}

export const noticeFor = ({ time, temperature }: EpidemicCaseRecord) =>
  `于${time ?? ''}，在Ilvaro区行政中心食堂检测到你的体温达到${temperature ?? ''}℃，已超出正常范围，为了你和他人的安全，请在近期前往医院`
