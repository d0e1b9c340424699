const linkTo = ({ url }: Request, path: string) => `${new URL(url).origin}/standin/${path}`

/** Asks the operator, who reads the terminal, about an application: a link for each of his answers. */
export function logApprovalLinks(request: Request, question: string, path: string, approved: number, refused: number) {
  const link = `${linkTo(request, path)}&status=`
  console.info(`${question}. Approve: ${link}${approved}  Refuse: ${link}${refused}`)
}

/** Tells him what has happened, with the link by which he undoes it. */
export const logUndoLink = (request: Request, event: string, undo: string, path: string) =>
  console.info(`${event}. ${undo}: ${linkTo(request, path)}`)
