import { Extension, Node } from '@tiptap/core'
import { Image } from '@tiptap/extension-image'
import { TaskItem, TaskList } from '@tiptap/extension-list'
import { Subscript } from '@tiptap/extension-subscript'
import { Superscript } from '@tiptap/extension-superscript'
import { TextStyle } from '@tiptap/extension-text-style'
import { StarterKit } from '@tiptap/starter-kit'
import { sanitizeHtml, allowedStyles } from '@/components/content/sanitizeHtml'

/** Styles that other extensions take care of, for example as bold or italic text. */
const stylesOfOtherExtensions = ['font-style', 'font-weight', 'text-decoration', 'list-style-type']

const createStyleAttribute = (property: string) => ({
  default: null,
  parseHTML: ({ style }: HTMLElement) => style.getPropertyValue(property) || null,
  renderHTML: (attributes: Record<string, unknown>) =>
    attributes[property] ? { style: `${property}: ${attributes[property]}` } : {},
})

/** Keeps all other styles that a text may have, such as its color and line height. */
const InlineStyles = Extension.create({
  name: 'inlineStyles',
  addGlobalAttributes() {
    const properties = Object.keys(allowedStyles).filter((property) => !stylesOfOtherExtensions.includes(property))
    const attributes = Object.fromEntries(properties.map((property) => [property, createStyleAttribute(property)]))
    return [{ types: ['textStyle', 'paragraph', 'heading'], attributes }]
  },
})

// The app removes form fields from rich text. Therefore, the checkboxes of a task list are saved as list markers.
const uncheckedMarker = '"☐ "'
const checkedMarker = '"☑ "'
const getListMarker = (line: Element | null) => (line instanceof HTMLElement ? line.style.listStyleType : '')
const isTask = (line: Element | null) => [uncheckedMarker, checkedMarker].includes(getListMarker(line))

/** Result for the option `getAttrs` of a parse rule. The editor expects null for a match, and false otherwise. */
const toParseResult = (isMatch: boolean) => (isMatch ? null : false)

const TaskListWithMarkers = TaskList.extend({
  parseHTML: () => [{ tag: 'ul', priority: 60, getAttrs: (list) => toParseResult(isTask(list.firstElementChild)) }],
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
  parseHTML: () => [{ tag: 'li', priority: 60, getAttrs: (line) => toParseResult(isTask(line)) }],
  renderHTML: ({ HTMLAttributes }) => ['li', HTMLAttributes, 0],
})

/** A picture that saves only its width, so that it keeps its proportions on phones with a narrow screen. */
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
