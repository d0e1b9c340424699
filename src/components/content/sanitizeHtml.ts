import createDOMPurify from 'dompurify'

const any = /./

/**
 * What an article may say about its own look, and how far it may go: anything that could place things, or leave them no
 * room, would break the page.
 */
export const allowedStyles: Record<string, RegExp> = {
  color: any,
  'background-color': any,
  'font-family': any,
  'font-size': any,
  'font-style': any,
  'font-weight': any,
  'letter-spacing': /^[0-2](\.\d+)?em$/,
  'text-decoration': any,
  'text-align': any,
  'text-indent': any,
  'line-height': /^[1-3](\.\d+)?$/,
  'margin-top': /^\d{1,2}px$/,
  'margin-bottom': /^\d{1,2}px$/,
  'padding-inline-start': /^[1-8]em$/,
  'list-style-type': any,
  direction: any,
}
const pictureLooks = { ...allowedStyles, width: /^\d{1,3}px$/ }

const purify = createDOMPurify(window)

/**
 * HTML from outside as harmless elements: no scripts, no forms, and links that lead to web pages only.
 * Pictures without a host are those of `imageBase`.
 */
export function sanitizeHtml(html: string, imageBase: string): DocumentFragment {
  const content =
    purify.sanitize(html, {
      RETURN_DOM_FRAGMENT: true,
      USE_PROFILES: { html: true },
      FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'dialog'],
      FORBID_ATTR: ['class', 'id', 'name', 'width', 'height', 'popover', 'autoplay'],
      ALLOW_DATA_ATTR: false,
      ALLOW_ARIA_ATTR: false,
    }) ?? new DocumentFragment()
  for (const element of content.querySelectorAll<HTMLElement>('[style]')) {
    const allowed = Object.entries(element instanceof HTMLImageElement ? pictureLooks : allowedStyles)
    const kept = allowed
      .map(([name, right]) => [name, element.style.getPropertyValue(name), right] as const)
      .filter(([, value, right]) => right.test(value))
    element.removeAttribute('style')
    for (const [name, value] of kept) element.style.setProperty(name, value)
  }
  for (const link of content.querySelectorAll('a')) {
    if (!/^https?:\/\//i.test(link.getAttribute('href') ?? '')) link.removeAttribute('href')
  }
  for (const media of content.querySelectorAll('[src]')) {
    const source = media.getAttribute('src')!
    if (URL.canParse(source, imageBase)) media.setAttribute('src', new URL(source, imageBase).href)
  }
  return content
}
