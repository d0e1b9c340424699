/** Puts each line into an HTML paragraph, because the API returns texts from merchants and the operator as HTML. */
export const toHtmlParagraphs = (...lines: string[]) => lines.map((line) => `<p>${line}</p>`).join('')
