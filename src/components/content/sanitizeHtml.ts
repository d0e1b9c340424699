import createDOMPurify from 'dompurify'

const anyValue = /./

/** CSS properties that articles may use, with the allowed values. Other styles could break the layout of the page. */
export const allowedStyles: Record<string, RegExp> = {
  color: anyValue,
  'background-color': anyValue,
  'font-family': anyValue,
  'font-size': anyValue,
  'font-style': anyValue,
  'font-weight': anyValue,
  'letter-spacing': /^[0-2](\.\d+)?em$/,
  'text-decoration': anyValue,
  'text-align': anyValue,
  'text-indent': anyValue,
  'line-height': /^[1-3](\.\d+)?$/,
  'margin-top': /^\d{1,2}px$/,
  'margin-bottom': /^\d{1,2}px$/,
  'padding-inline-start': /^[1-8]em$/,
  'list-style-type': anyValue,
  direction: anyValue,
}
const allowedPictureStyles = { ...allowedStyles, width: /^\d{1,3}px$/ }

/** Removes all styles from an element, except for those that articles may use. */
function removeForbiddenStyles(element: HTMLElement) {
  const allowedProperties = element instanceof HTMLImageElement ? allowedPictureStyles : allowedStyles
  const remainingStyles: [name: string, value: string][] = []
  for (const [name, allowedValues] of Object.entries(allowedProperties)) {
    const value = element.style.getPropertyValue(name)
    if (allowedValues.test(value)) remainingStyles.push([name, value])
  }
  element.removeAttribute('style')
  for (const [name, value] of remainingStyles) element.style.setProperty(name, value)
}

const purify = createDOMPurify(window)

/**
 * Converts HTML from the server to elements that are safe to show. Removes scripts, forms and all links that don't lead
 * to a website. Resolves relative picture paths against the URL `imageBase`.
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
  content.querySelectorAll<HTMLElement>('[style]').forEach(removeForbiddenStyles)
  for (const link of content.querySelectorAll('a')) {
    const isWebsite = /^https?:\/\//i.test(link.getAttribute('href') ?? '')
    if (!isWebsite) link.removeAttribute('href')
  }
  for (const media of content.querySelectorAll('[src]')) {
    const source = media.getAttribute('src')!
    if (URL.canParse(source, imageBase)) media.setAttribute('src', new URL(source, imageBase).href)
  }
  return content
}
