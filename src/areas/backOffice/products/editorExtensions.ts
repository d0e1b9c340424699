import { Extension, Node } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { TaskItem, TaskList } from '@tiptap/extension-list'
import { Subscript } from '@tiptap/extension-subscript'
import { Superscript } from '@tiptap/extension-superscript'
import { TextStyle } from '@tiptap/extension-text-style'
import { StarterKit } from '@tiptap/starter-kit'
import { sanitizeHtml, allowedStyles } from '@/components/content/sanitizeHtml'

/** CSS properties that the editor supports by itself, for example `font-weight` as bold text. */
const builtInStyles = ['font-style', 'font-weight', 'text-decoration', 'list-style-type']

/** Creates an editor attribute that is read from a CSS property of the HTML, and saved as the same property. */
const createCssAttribute = (property: string) => ({
  default: null,
  parseHTML: ({ style }: HTMLElement) => style.getPropertyValue(property) || null,
  renderHTML: (attributes: Record<string, unknown>) =>
    attributes[property] ? { style: `${property}: ${attributes[property]}` } : {},
})

/** Adds support for CSS properties that the editor would otherwise remove, such as the text colour and line height. */
const InlineStyles = Extension.create({
  name: 'inlineStyles',
  addGlobalAttributes() {
    const properties = Object.keys(allowedStyles).filter((property) => !builtInStyles.includes(property))
    const attributes = Object.fromEntries(properties.map((property) => [property, createCssAttribute(property)]))
    return [{ types: ['textStyle', 'paragraph', 'heading'], attributes }]
  },
})

// Task lists are saved as ordinary lists with checkbox symbols as bullets, because pages that show the text remove real
// checkboxes.
const uncheckedBullet = '"☐ "'
const checkedBullet = '"☑ "'
const getListItemBullet = (listItem: Element | null) =>
  listItem instanceof HTMLElement ? listItem.style.listStyleType : ''
const isTaskListItem = (listItem: Element | null) =>
  [uncheckedBullet, checkedBullet].includes(getListItemBullet(listItem))

/** Returns the result that the editor expects from `getAttrs`: null if an HTML element matches, and false otherwise. */
const toGetAttrsResult = (isMatch: boolean) => (isMatch ? null : false)

const TaskListWithBullets = TaskList.extend({
  parseHTML: () => [
    { tag: 'ul', priority: 60, getAttrs: (list) => toGetAttrsResult(isTaskListItem(list.firstElementChild)) },
  ],
  renderHTML: () => ['ul', 0],
})
const TaskWithBullet = TaskItem.extend({
  addAttributes: () => ({
    checked: {
      default: false,
      keepOnSplit: false,
      parseHTML: (listItem: Element) => getListItemBullet(listItem) === checkedBullet,
      renderHTML: ({ checked }) => ({ style: `list-style-type: ${checked ? checkedBullet : uncheckedBullet}` }),
    },
  }),
  parseHTML: () => [{ tag: 'li', priority: 60, getAttrs: (listItem) => toGetAttrsResult(isTaskListItem(listItem)) }],
  renderHTML: ({ HTMLAttributes }) => ['li', HTMLAttributes, 0],
})

/** A picture that is saved without its height, so that it keeps its proportions when a narrow screen shrinks it. */
const ResponsivePicture = Image.extend({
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

/**
 * A table, video or audio player in the text. Users can keep or delete these blocks, but not edit them. Their HTML is
 * sanitized, because the user may have pasted it from any website.
 */
const ReadOnlyBlock = Node.create({
  name: 'readOnlyBlock',
  group: 'block',
  atom: true,
  addAttributes: () => ({ html: { default: '', rendered: false, parseHTML: ({ outerHTML }) => outerHTML } }),
  parseHTML: () => [{ tag: 'table' }, { tag: 'video' }, { tag: 'audio' }],
  renderHTML: ({ node }) => sanitizeHtml(node.attrs.html, '').firstElementChild!,
})

export const editorExtensions = [
  StarterKit.configure({
    link: { openOnClick: false },
    // Don't add an empty line after headings and lists, because users can leave these blocks with the Enter key.
    trailingNode: { notAfter: ['heading', 'bulletList', 'orderedList', 'taskList'] },
  }),
  TextStyle,
  InlineStyles,
  Subscript,
  Superscript,
  TaskListWithBullets,
  TaskWithBullet.configure({ a11y: { checkboxLabel: (task) => `勾选${task.textContent}` } }),
  ResponsivePicture.configure({ inline: true, resize: { enabled: true, alwaysPreserveAspectRatio: true } }),
  ReadOnlyBlock,
]
