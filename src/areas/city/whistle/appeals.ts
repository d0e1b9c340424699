import { getCodeLabel } from '@/common/labels'
import { isSameNumber } from '@/common/numeric'
import type { AppealRecord, AppealStep } from './replies'

/** Returns the label for an appeal's status. Every status except 0 and 1 counts as closed ("已办结"). */
export const getAppealStatusLabel = ({ status }: AppealRecord) =>
  getCodeLabel({ 0: '待处理', 1: '处理中' }, status) || '已办结'

const statusClasses: Record<string, string> = { 待处理: 'bad', 处理中: 'wait' }

/** Returns the CSS class that colours the label for an appeal's status. */
export function getAppealStatusClass(appeal: AppealRecord) {
  const closedClass = 'ok'
  return statusClasses[getAppealStatusLabel(appeal)] ?? closedClass
}

const closedStatus = 2
export const isAppealClosed = ({ status }: AppealRecord) => isSameNumber(status, closedStatus)

const jointOfficeId = 0
/** Returns whether a step was taken by the joint office. This office coordinates the departments. */
export const isJointOfficeStep = ({ department_id }: AppealStep) => isSameNumber(department_id, jointOfficeId)

const departmentRoleLabels = { 1: '牵头部门:', 2: '协办部门:', 3: '回复部门:' }
/** Returns the heading for a step: the department's role and name, or the text of a message from the joint office. */
export function getAppealStepHeading(step: AppealStep) {
  if (isJointOfficeStep(step)) return step.content
  const roleLabel = getCodeLabel(departmentRoleLabels, step.type)
  return `${roleLabel}${step.department_name ?? ''}`
}

/** Formats the user's suggestion for who should handle an appeal: a department, or the joint office by default. */
export const formatAppealHandlerSuggestion = (departmentName?: string) =>
  departmentName === undefined ? '建议转区联席办统筹协调受理' : `建议${departmentName}直接受理`
