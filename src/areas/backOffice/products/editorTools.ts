import type { Editor } from '@tiptap/core'
import { $showImg } from '@/actions/images'
import { choosePicturesAsDataUrls } from '@/actions/upload'
import { api, withErrorToast } from '@/api'
import { formatTime } from '@/common/time'
import { allowedStyles } from '@/components/content/sanitizeHtml'

/** A button in the toolbar of the rich text editor. */
interface EditorTool {
  icon: string
  name: string
  run: (editor: Editor) => unknown
  /** Returns whether the text at the cursor has the tool's format. Undefined for tools that don't format text. */
  isActive?: (editor: Editor) => boolean
  /** Set this for tools that people tap several times in a row. For other tools, a double tap counts as one tap. */
  acceptQuickTaps?: boolean
}

/** Starts a chain of editor commands. Moves the focus from the toolbar back to the text first. */
const startEditorCommands = (editor: Editor) => editor.chain().focus()

/** Creates a tool that turns a text format on or off, such as bold or italic. */
const createTextFormatTool = (icon: string, name: string, format: string): EditorTool => ({
  icon,
  name,
  isActive: (editor) => editor.isActive(format),
  run: (editor) => startEditorCommands(editor).toggleMark(format).run(),
})

interface StyleToolOptions {
  /** Treat the tool as active if the text has any value for the CSS property, not just the value that the tool sets. */
  matchAnyValue?: boolean
}

/** Creates a tool that sets a CSS property of the selected text, or removes the property if the tool is active. */
function createTextStyleTool(
  icon: string,
  name: string,
  property: string,
  value: string,
  { matchAnyValue = false }: StyleToolOptions = {},
): EditorTool {
  function isActive(editor: Editor) {
    const currentValue = editor.getAttributes('textStyle')[property]
    return matchAnyValue ? Boolean(currentValue) : currentValue === value
  }
  return {
    icon,
    name,
    isActive,
    run: (editor) =>
      startEditorCommands(editor)
        .setMark('textStyle', { [property]: isActive(editor) ? null : value })
        .removeEmptyTextStyle()
        .run(),
  }
}

/** Returns the value of a CSS property of the paragraph or heading at the cursor. */
const getBlockStyle = (editor: Editor, property: string): string | undefined =>
  editor.getAttributes('paragraph')[property] ?? editor.getAttributes('heading')[property]

/** Changes a CSS property of the selected paragraphs and headings. Pass null to remove the property. */
const setBlockStyle = (editor: Editor, property: string, value: string | null) =>
  startEditorCommands(editor)
    .updateAttributes('paragraph', { [property]: value })
    .updateAttributes('heading', { [property]: value })
    .run()

/** Creates a tool that sets a CSS property of whole paragraphs, or removes the property if the tool is active. */
function createBlockStyleTool(
  icon: string,
  name: string,
  property: string,
  value: string,
  { matchAnyValue = false }: StyleToolOptions = {},
): EditorTool {
  function isActive(editor: Editor) {
    const currentValue = getBlockStyle(editor, property)
    return matchAnyValue ? Boolean(currentValue) : currentValue === value
  }
  return {
    icon,
    name,
    isActive,
    run: (editor) => setBlockStyle(editor, property, isActive(editor) ? null : value),
  }
}

// Indents in `em`. One `em` is as wide as a Chinese character.
const indentStep = 2
const maxIndent = 8

/** Indents the current list item or paragraph by one step, or removes one step of its indent. */
function changeIndent(editor: Editor, direction: 'more' | 'less') {
  const commands = startEditorCommands(editor)
  // In a list, move the item one level down or up.
  const listCommand = direction === 'more' ? commands.sinkListItem('listItem') : commands.liftListItem('listItem')
  const hasMovedListItem = listCommand.run()
  if (hasMovedListItem) return
  const property = 'padding-inline-start'
  // Paragraphs without an indent don't have this property.
  const currentIndent = parseInt(getBlockStyle(editor, property) ?? '') || 0
  const requestedIndent = direction === 'more' ? currentIndent + indentStep : currentIndent - indentStep
  const newIndent = Math.min(maxIndent, Math.max(0, requestedIndent))
  setBlockStyle(editor, property, newIndent ? `${newIndent}em` : null)
}

function getUncompressedImageUrl(path: string) {
  const defaultMode = 0
  const noCompression = 0
  return $showImg(path, defaultMode, noCompression)
}

/** Lets the user choose a picture, uploads it and inserts it at the cursor. */
async function chooseAndInsertPicture(editor: Editor) {
  const [good_img] = await choosePicturesAsDataUrls()
  if (!good_img) return
  const reply = await withErrorToast(() => api.merchant.GoodAddimg({ good_img }), { loading: true })
  // The user may have left the page during the upload.
  if (!reply || editor.isDestroyed) return
  const path = reply.data ?? ''
  // Use the path if the app doesn't know the URL of the image host yet. Descriptions can contain both URLs and paths.
  const src = getUncompressedImageUrl(path) || path
  startEditorCommands(editor).setImage({ src, alt: '图像' }).run()
}

const removeAllFormats = (editor: Editor) =>
  startEditorCommands(editor)
    .unsetAllMarks()
    .clearNodes()
    .resetAttributes('paragraph', Object.keys(allowedStyles))
    .run()

const insertCurrentDate = (editor: Editor) =>
  startEditorCommands(editor)
    .insertContent(formatTime(Date.now() / 1000, 'YYYY/M/D'))
    .run()

export const editorTools: EditorTool[] = [
  createTextFormatTool('i-text-b', '加粗', 'bold'),
  createTextFormatTool('i-text-italic', '斜体', 'italic'),
  createTextFormatTool('i-text-underline', '下划线', 'underline'),
  createTextFormatTool('i-text-strikethrough', '删除线', 'strike'),
  createBlockStyleTool('i-text-align-left', '左对齐', 'text-align', 'left'),
  createBlockStyleTool('i-text-align-center', '居中', 'text-align', 'center'),
  createBlockStyleTool('i-text-align-right', '右对齐', 'text-align', 'right'),
  createBlockStyleTool('i-text-align-justify', '两端对齐', 'text-align', 'justify'),
  createBlockStyleTool('i-arrows-vertical', '行距', 'line-height', '2', { matchAnyValue: true }),
  createTextStyleTool('i-arrows-horizontal', '字距', 'letter-spacing', '2em', { matchAnyValue: true }),
  createBlockStyleTool('i-arrow-line-up', '段前距', 'margin-top', '20px', { matchAnyValue: true }),
  createBlockStyleTool('i-arrow-line-down', '段后距', 'margin-bottom', '20px', { matchAnyValue: true }),
  { icon: 'i-eraser', name: '清除格式', run: removeAllFormats },
  createTextStyleTool('i-text-aa', '字体', 'font-family', 'Pacifico', { matchAnyValue: true }),
  createTextStyleTool('i-text-t', '大字', 'font-size', '24px'),
  // Write colours as browsers do, because a tool is active if the text's colour equals this value.
  createTextStyleTool('i-palette', '文字颜色', 'color', 'rgb(0, 0, 255)'),
  createTextStyleTool('i-highlighter', '背景颜色', 'background-color', 'rgb(0, 255, 0)'),
  { icon: 'i-calendar-blank', name: '日期', run: insertCurrentDate },
  { icon: 'i-list-checks', name: '勾选列表', run: (editor) => startEditorCommands(editor).toggleTaskList().run() },
  {
    icon: 'i-list-numbers',
    name: '编号列表',
    isActive: (editor) => editor.isActive('orderedList'),
    run: (editor) => startEditorCommands(editor).toggleOrderedList().run(),
  },
  {
    icon: 'i-list-bullets',
    name: '圆点列表',
    isActive: (editor) => editor.isActive('bulletList'),
    run: (editor) => startEditorCommands(editor).toggleBulletList().run(),
  },
  {
    icon: 'i-arrow-u-up-left',
    name: '撤销',
    acceptQuickTaps: true,
    run: (editor) => startEditorCommands(editor).undo().run(),
  },
  {
    icon: 'i-arrow-u-up-right',
    name: '重做',
    acceptQuickTaps: true,
    run: (editor) => startEditorCommands(editor).redo().run(),
  },
  { icon: 'i-text-outdent', name: '减少缩进', acceptQuickTaps: true, run: (editor) => changeIndent(editor, 'less') },
  { icon: 'i-text-indent', name: '增加缩进', acceptQuickTaps: true, run: (editor) => changeIndent(editor, 'more') },
  { icon: 'i-minus', name: '分割线', run: (editor) => startEditorCommands(editor).setHorizontalRule().run() },
  { icon: 'i-image', name: '插入图片', run: chooseAndInsertPicture },
  {
    icon: 'i-text-h-one',
    name: '标题',
    isActive: (editor) => editor.isActive('heading', { level: 1 }),
    run: (editor) => startEditorCommands(editor).toggleHeading({ level: 1 }).run(),
  },
  createTextFormatTool('i-text-subscript', '下标', 'subscript'),
  createTextFormatTool('i-text-superscript', '上标', 'superscript'),
  { icon: 'i-trash', name: '清空', run: (editor) => startEditorCommands(editor).clearContent(true).run() },
  createBlockStyleTool('i-paragraph', '从右到左', 'direction', 'rtl', { matchAnyValue: true }),
]
