/** Wraps each line in an HTML paragraph. The API returns descriptions and articles as HTML. */
export const toHtmlParagraphs = (...lines: string[]) => lines.map((line) => `<p>${line}</p>`).join('')
