import { getLabel } from '@/common/labels'
import { isSameNumber } from '@/common/numeric'
import type { AppealRecord, AppealStep } from './replies'

/** How an appeal stands; what the app doesn't know is over. */
export const stateOf = ({ status }: AppealRecord) =>
  getLabel({ 0: '待处理', 1: '处理中' }, status === '' ? 2 : status) || '已办结'
export const tagOf = (appeal: AppealRecord) => ({ 待处理: 'bad', 处理中: 'wait' })[stateOf(appeal)] ?? 'ok'
export const isClosed = ({ status }: AppealRecord) => isSameNumber(status, 2)

/** What a step is about: a note of the service itself, or a department with its part in it. */
export const headingOf = (step: AppealStep) =>
  isNote(step)
    ? step.content
    : getLabel({ 1: '牵头部门:', 2: '协办部门:', 3: '回复部门:' }, step.type) + (step.department_name ?? '')
export const isNote = ({ department_id }: AppealStep) => isSameNumber(department_id, 0)

/** Whom the whistle account wants to deal with it: a unit that it names, or the joint office. */
export const opinionText = (unit: string | undefined) =>
  unit === undefined ? '建议转区联席办统筹协调受理' : `建议${unit}直接受理`
