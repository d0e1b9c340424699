/** What the operator and merchants write reaches the app as HTML. */
export const paragraphs = (...lines: string[]) => lines.map((line) => `<p>${line}</p>`).join('')
