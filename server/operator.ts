/** Asks the operator, who reads the terminal, about an application: a link for each of his answers. */
export function askOperator({ url }: Request, question: string, path: string, approved: number, refused: number) {
  const link = `${new URL(url).origin}/standin/${path}&status=`
  console.info(`${question}. Approve: ${link}${approved}  Refuse: ${link}${refused}`)
}
