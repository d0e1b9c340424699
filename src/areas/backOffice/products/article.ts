import { Extension, Node } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { TaskItem, TaskList } from '@tiptap/extension-list'
import { Subscript } from '@tiptap/extension-subscript'
import { Superscript } from '@tiptap/extension-superscript'
import { TextStyle } from '@tiptap/extension-text-style'
import { StarterKit } from '@tiptap/starter-kit'
import { sanitizeHtml, allowedStyles } from '@/components/content/sanitizeHtml'

/** Words are bold, slanted or underlined by marks of their own. */
const own = ['font-style', 'font-weight', 'text-decoration', 'list-style-type']

/** What else an article may say about its look is kept as it stands there. */
const Looks = Extension.create({
  name: 'looks',
  addGlobalAttributes: () => [
    {
      types: ['textStyle', 'paragraph', 'heading'],
      attributes: Object.fromEntries(
        Object.keys(allowedStyles)
          .filter((name) => !own.includes(name))
          .map((name) => [
            name,
            {
              default: null,
              parseHTML: ({ style }) => style.getPropertyValue(name) || null,
              renderHTML: (kept) => (kept[name] ? { style: `${name}: ${kept[name]}` } : {}),
            },
          ]),
      ),
    },
  ],
})

// Boxes are signs before the lines: readers see no fields of a form.
const [open, ticked] = ['"☐ "', '"☑ "']
const signOf = (line: Element | null) => (line instanceof HTMLElement ? line.style.listStyleType : '')
const isBox = (line: Element | null) => [open, ticked].includes(signOf(line))

const BoxList = TaskList.extend({
  parseHTML: () => [{ tag: 'ul', priority: 60, getAttrs: (list) => isBox(list.firstElementChild) && null }],
  renderHTML: () => ['ul', 0],
})
const Box = TaskItem.extend({
  addAttributes: () => ({
    checked: {
      default: false,
      keepOnSplit: false,
      parseHTML: (line: Element) => signOf(line) === ticked,
      renderHTML: ({ checked }) => ({ style: `list-style-type: ${checked ? ticked : open}` }),
    },
  }),
  parseHTML: () => [{ tag: 'li', priority: 60, getAttrs: (line) => isBox(line) && null }],
  renderHTML: ({ HTMLAttributes }) => ['li', HTMLAttributes, 0],
})

/** Its width is all that is kept of its size, so that it fits every phone. */
const Picture = Image.extend({
  addAttributes() {
    return {
      ...this.parent?.(),
      width: {
        default: null,
        parseHTML: ({ style }) => parseInt(style.width) || null,
        renderHTML: ({ width }) => ({ style: `max-width: 100%${width ? `; width: ${width}px` : ''}` }),
      },
      height: { default: null, rendered: false },
    }
  },
})

/** What can't be written here, such as a table, stays as it is, but for what could do harm: it may be pasted from anywhere. */
const Foreign = Node.create({
  name: 'foreign',
  group: 'block',
  atom: true,
  addAttributes: () => ({ html: { default: '', rendered: false, parseHTML: ({ outerHTML }) => outerHTML } }),
  parseHTML: () => [{ tag: 'table' }, { tag: 'video' }, { tag: 'audio' }],
  renderHTML: ({ node }) => sanitizeHtml(node.attrs.html, '').firstElementChild!,
})

export const article = [
  StarterKit.configure({
    link: { openOnClick: false },
    // What one gets out of with the enter key needs no empty line after it.
    trailingNode: { notAfter: ['heading', 'bulletList', 'orderedList', 'taskList'] },
  }),
  TextStyle,
  Looks,
  Subscript,
  Superscript,
  BoxList,
  Box.configure({ a11y: { checkboxLabel: (line) => `勾选${line.textContent}` } }),
  Picture.configure({ inline: true, resize: { enabled: true, alwaysPreserveAspectRatio: true } }),
  Foreign,
]
