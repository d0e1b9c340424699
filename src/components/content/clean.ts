import createDOMPurify from 'dompurify'

/** What an article may say about its own look. Anything that could place or size things would break the page. */
const looks = [
  'color',
  'background-color',
  'font-size',
  'font-style',
  'font-weight',
  'text-align',
  'text-decoration',
  'text-indent',
]

const purify = createDOMPurify(window)

/**
 * HTML from outside as harmless elements: no scripts, no forms, and links that lead to web pages only.
 * Pictures without a host are those of `imageBase`.
 */
export function clean(html: string, imageBase: string): DocumentFragment {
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
    const kept = looks.map((name) => [name, element.style.getPropertyValue(name)]).filter(([, value]) => value)
    element.removeAttribute('style')
    for (const [name, value] of kept) element.style.setProperty(name!, value!)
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
