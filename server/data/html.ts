/** What the operator and merchants write reaches the app as HTML. */
export const toHtmlParagraphs = (...lines: string[]) => lines.map((line) => `<p>${line}</p>`).join('')
