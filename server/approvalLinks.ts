/** Returns a link that calls a handler in `controls.ts`, for example to simulate the operator's approval. */
const getControlUrl = (request: Request, controlPath: string) => `${new URL(request.url).origin}/standin/${controlPath}`

/** Logs a link that approves a new application and another that rejects it. In production, the operator decides. */
export function logApprovalLinks(
  request: Request,
  event: string,
  controlPath: string,
  approvedStatus: number,
  rejectedStatus: number,
) {
  const urlWithoutStatus = `${getControlUrl(request, controlPath)}&status=`
  console.info(`${event}. Approve: ${urlWithoutStatus}${approvedStatus}  Reject: ${urlWithoutStatus}${rejectedStatus}`)
}

/** Logs an event, such as the loss of a campus card, with a link that undoes it. */
export const logUndoLink = (request: Request, event: string, linkLabel: string, controlPath: string) =>
  console.info(`${event}. ${linkLabel}: ${getControlUrl(request, controlPath)}`)
