import { getCodeLabel } from '@/common/labels'
import { isSameNumber } from '@/common/numeric'
import type { AppealRecord, AppealStep } from './replies'

/** Returns the label of an appeal's status. Unknown statuses count as closed ("已办结"). */
export const getAppealStatusLabel = ({ status }: AppealRecord) =>
  getCodeLabel({ 0: '待处理', 1: '处理中' }, status) || '已办结'

const statusClasses: Record<string, string> = { 待处理: 'bad', 处理中: 'wait' }

/** Returns the CSS class that colours the status label of an appeal. */
export const getAppealStatusClass = (appeal: AppealRecord) => statusClasses[getAppealStatusLabel(appeal)] ?? 'ok'

export const isAppealClosed = ({ status }: AppealRecord) => isSameNumber(status, 2)

/** Returns whether a step comes from the joint office, which coordinates the departments. Its department ID is 0. */
export const isJointOfficeStep = ({ department_id }: AppealStep) => isSameNumber(department_id, 0)

/** Returns the heading of a step: the department and its role, or the message from the joint office. */
export function getAppealStepHeading(step: AppealStep) {
  if (isJointOfficeStep(step)) return step.content
  const departmentRole = getCodeLabel({ 1: '牵头部门:', 2: '协办部门:', 3: '回复部门:' }, step.type)
  return departmentRole + (step.department_name ?? '')
}

/** Suggests who should handle an appeal: the given department, or the joint office if no department is given. */
export const formatAppealHandlerSuggestion = (departmentName?: string) =>
  departmentName === undefined ? '建议转区联席办统筹协调受理' : `建议${departmentName}直接受理`
