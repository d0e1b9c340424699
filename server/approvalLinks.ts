const createControlUrl = (request: Request, path: string) => `${new URL(request.url).origin}/standin/${path}`

/** Logs one link that approves a new application and one that rejects it. In production, the operator decides. */
export function logApprovalLinks(
  request: Request,
  event: string,
  path: string,
  approvedStatus: number,
  rejectedStatus: number,
) {
  const urlWithoutStatus = `${createControlUrl(request, path)}&status=`
  console.info(`${event}. Approve: ${urlWithoutStatus}${approvedStatus}  Reject: ${urlWithoutStatus}${rejectedStatus}`)
}

/** Logs an event, such as the loss of a campus card, with a link that undoes it. */
export const logUndoLink = (request: Request, event: string, linkLabel: string, path: string) =>
  console.info(`${event}. ${linkLabel}: ${createControlUrl(request, path)}`)
