import { Extension, Node } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { TaskItem, TaskList } from '@tiptap/extension-list'
import { Subscript } from '@tiptap/extension-subscript'
import { Superscript } from '@tiptap/extension-superscript'
import { TextStyle } from '@tiptap/extension-text-style'
import { StarterKit } from '@tiptap/starter-kit'
import { sanitizeHtml, allowedStyles } from '@/components/content/sanitizeHtml'

/** CSS properties that the editor supports by itself, for example as bold text or as a list. */
const builtInStyles = ['font-style', 'font-weight', 'text-decoration', 'list-style-type']

const createStyleAttribute = (property: string) => ({
  default: null,
  parseHTML: ({ style }: HTMLElement) => style.getPropertyValue(property) || null,
  renderHTML: (attributes: Record<string, unknown>) =>
    attributes[property] ? { style: `${property}: ${attributes[property]}` } : {},
})

/** Keeps CSS properties that the editor doesn't support by itself, such as the text colour and the line height. */
const InlineStyles = Extension.create({
  name: 'inlineStyles',
  addGlobalAttributes() {
    const properties = Object.keys(allowedStyles).filter((property) => !builtInStyles.includes(property))
    const attributes = Object.fromEntries(properties.map((property) => [property, createStyleAttribute(property)]))
    return [{ types: ['textStyle', 'paragraph', 'heading'], attributes }]
  },
})

// The app removes form fields from rich text. Therefore, the checkboxes of a task list are saved as list markers.
const uncheckedMarker = '"☐ "'
const checkedMarker = '"☑ "'
const getListMarker = (line: Element | null) => (line instanceof HTMLElement ? line.style.listStyleType : '')
const isTaskListItem = (line: Element | null) => [uncheckedMarker, checkedMarker].includes(getListMarker(line))

/** Returns what the editor expects from a `getAttrs` function: null if an element matches, and false otherwise. */
const toGetAttrsResult = (isMatch: boolean) => (isMatch ? null : false)

const TaskListWithMarkers = TaskList.extend({
  parseHTML: () => [
    { tag: 'ul', priority: 60, getAttrs: (list) => toGetAttrsResult(isTaskListItem(list.firstElementChild)) },
  ],
  renderHTML: () => ['ul', 0],
})
const TaskWithMarker = TaskItem.extend({
  addAttributes: () => ({
    checked: {
      default: false,
      keepOnSplit: false,
      parseHTML: (line: Element) => getListMarker(line) === checkedMarker,
      renderHTML: ({ checked }) => ({ style: `list-style-type: ${checked ? checkedMarker : uncheckedMarker}` }),
    },
  }),
  parseHTML: () => [{ tag: 'li', priority: 60, getAttrs: (line) => toGetAttrsResult(isTaskListItem(line)) }],
  renderHTML: ({ HTMLAttributes }) => ['li', HTMLAttributes, 0],
})

/** A picture whose height isn't saved. It keeps its proportions if a narrow screen limits its width. */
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
 * Keeps tables, videos and audio players, which the editor can't edit. They are sanitized, because the user may have
 * pasted them from any website.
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
    // The user can leave these blocks with the enter key, so they don't need an empty line after them.
    trailingNode: { notAfter: ['heading', 'bulletList', 'orderedList', 'taskList'] },
  }),
  TextStyle,
  InlineStyles,
  Subscript,
  Superscript,
  TaskListWithMarkers,
  TaskWithMarker.configure({ a11y: { checkboxLabel: (line) => `勾选${line.textContent}` } }),
  ResponsivePicture.configure({ inline: true, resize: { enabled: true, alwaysPreserveAspectRatio: true } }),
  ReadOnlyBlock,
]
