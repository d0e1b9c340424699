/*
 * Defines the buttons of the rich text editor's toolbar as a list of tools, each with an action on
 * a Tiptap editor. Most are built by `mark`, `words` and `block`, which pair the action with a
 * test of whether the look is already there, so that a second tap removes it. Character styles are
 * attributes of the `textStyle` mark, while paragraph styles are attributes of the paragraph or
 * heading itself. Indenting and inserting a picture need several steps and have their own
 * functions.
 */
import type { Editor } from '@tiptap/core'
import { $showImg } from '@/actions/images'
import { choosePicturesAsDataUrls } from '@/actions/upload'
import { api, withErrorToast } from '@/api'
import { formatTime } from '@/common/time'
import { allowedStyles } from '@/components/content/sanitizeHtml'

/**
 * Tools without `on` can't show whether they apply at the cursor, such as undo or the date.
 */
interface Tool {
  icon: string
  name: string
  /**
   * The result is `unknown` because most actions return a boolean, but inserting a picture returns
   * a promise.
   */
  act: (editor: Editor) => unknown
  /** Whether what stands at the cursor is so. */
  on?: (editor: Editor) => boolean
}

/**
 * Starts a chain that first returns the focus to the text, which a tap on a button may have taken
 * away. Nothing happens until `run()` is called.
 */
const edit = (editor: Editor) => editor.chain().focus()

/**
 * `type` is the name of a Tiptap mark, and the editor must have an extension that provides it.
 */
const mark = (icon: string, name: string, type: string): Tool => ({
  icon,
  name,
  on: (editor) => editor.isActive(type),
  act: (editor) => edit(editor).toggleMark(type).run(),
})

/** How words look. With `any`, whatever value they have counts as this look. */
function words(icon: string, name: string, look: string, value: string, any?: 'any'): Tool {
  // With `any`, a letter spacing of 1em also counts as on, so a tap removes it. Without it, a font
  // size of 18px is off, and a tap on 大字 changes it to 24px.
  const on = (editor: Editor) => {
    const now = editor.getAttributes('textStyle')[look]
    return any ? Boolean(now) : now === value
  }
  return {
    icon,
    name,
    on,
    // Only the one style changes, and other styles of the same text remain. If null leaves the
    // mark without any style, `removeEmptyTextStyle` removes the mark as well.
    act: (editor) =>
      edit(editor)
        .setMark('textStyle', { [look]: on(editor) ? null : value })
        .removeEmptyTextStyle()
        .run(),
  }
}

/**
 * A type that isn't at the cursor has no attributes, so the value comes from whichever of the two
 * is there.
 */
const blockLook = (editor: Editor, look: string): string | undefined =>
  editor.getAttributes('paragraph')[look] ?? editor.getAttributes('heading')[look]
/**
 * Updates both types, because a selection may contain paragraphs and headings. Null removes the
 * style.
 */
const setBlock = (editor: Editor, look: string, value: string | null) =>
  edit(editor)
    .updateAttributes('paragraph', { [look]: value })
    .updateAttributes('heading', { [look]: value })
    .run()

/** How whole paragraphs look. */
function block(icon: string, name: string, look: string, value: string, any?: 'any'): Tool {
  const on = (editor: Editor) => {
    const now = blockLook(editor, look)
    return any ? Boolean(now) : now === value
  }
  return { icon, name, on, act: (editor) => setBlock(editor, look, on(editor) ? null : value) }
}

/** Lines of a list go a level down or up, paragraphs two letters to the side. */
function indent(editor: Editor, by: 1 | -1) {
  // `run()` returns false if the list command doesn't apply: outside a list, or when the first
  // line of a list should go down, as there is no line above to put it under. Padding is used
  // instead.
  const moved = by > 0 ? edit(editor).sinkListItem('listItem').run() : edit(editor).liftListItem('listItem').run()
  if (moved) return
  const side = 'padding-inline-start'
  // Steps of 2, kept between 0 and 8: no padding becomes 2em, 4em goes back to 2em, and 8em stays
  // 8em. At 0 the style is removed.
  const now = Math.min(8, Math.max(0, (parseInt(blockLook(editor, side) ?? '') || 0) + 2 * by))
  setBlock(editor, side, now ? `${now}em` : null)
}

async function insertPicture(editor: Editor) {
  const [good_img] = await choosePicturesAsDataUrls()
  const reply = good_img && (await withErrorToast(() => api.merchant.GoodAddimg({ good_img }), { loading: true }))
  // The merchant may have closed the editor during the upload, and a destroyed editor can't take
  // commands.
  if (reply && !editor.isDestroyed)
    edit(editor)
      .setImage({ src: $showImg(reply.data, 0, 0) || (reply.data ?? ''), alt: '图像' })
      .run()
}

export const tools: Tool[] = [
  mark('i-text-b', '加粗', 'bold'),
  mark('i-text-italic', '斜体', 'italic'),
  mark('i-text-underline', '下划线', 'underline'),
  mark('i-text-strikethrough', '删除线', 'strike'),
  block('i-text-align-left', '左对齐', 'text-align', 'left'),
  block('i-text-align-center', '居中', 'text-align', 'center'),
  block('i-text-align-right', '右对齐', 'text-align', 'right'),
  block('i-text-align-justify', '两端对齐', 'text-align', 'justify'),
  block('i-arrows-vertical', '行距', 'line-height', '2', 'any'),
  words('i-arrows-horizontal', '字距', 'letter-spacing', '2em', 'any'),
  block('i-arrow-line-up', '段前距', 'margin-top', '20px', 'any'),
  block('i-arrow-line-down', '段后距', 'margin-bottom', '20px', 'any'),
  {
    icon: 'i-eraser',
    name: '清除格式',
    // `clearNodes` turns headings and lists into paragraphs first, so it's enough to reset the
    // attributes of paragraphs afterwards.
    act: (editor) =>
      edit(editor).unsetAllMarks().clearNodes().resetAttributes('paragraph', Object.keys(allowedStyles)).run(),
  },
  words('i-text-aa', '字体', 'font-family', 'Pacifico', 'any'),
  words('i-text-t', '大字', 'font-size', '24px'),
  // As browsers write them, so that they are known again.
  words('i-palette', '文字颜色', 'color', 'rgb(0, 0, 255)'),
  words('i-highlighter', '背景颜色', 'background-color', 'rgb(0, 255, 0)'),
  {
    icon: 'i-calendar-blank',
    name: '日期',
    act: (editor) =>
      edit(editor)
        .insertContent(formatTime(Date.now() / 1000, 'YYYY/M/D'))
        .run(),
  },
  { icon: 'i-list-checks', name: '勾选列表', act: (editor) => edit(editor).toggleTaskList().run() },
  {
    icon: 'i-list-numbers',
    name: '编号列表',
    on: (editor) => editor.isActive('orderedList'),
    act: (editor) => edit(editor).toggleOrderedList().run(),
  },
  {
    icon: 'i-list-bullets',
    name: '圆点列表',
    on: (editor) => editor.isActive('bulletList'),
    act: (editor) => edit(editor).toggleBulletList().run(),
  },
  { icon: 'i-arrow-u-up-left', name: '撤销', act: (editor) => edit(editor).undo().run() },
  { icon: 'i-arrow-u-up-right', name: '重做', act: (editor) => edit(editor).redo().run() },
  { icon: 'i-text-outdent', name: '减少缩进', act: (editor) => indent(editor, -1) },
  { icon: 'i-text-indent', name: '增加缩进', act: (editor) => indent(editor, 1) },
  { icon: 'i-minus', name: '分割线', act: (editor) => edit(editor).setHorizontalRule().run() },
  { icon: 'i-image', name: '插入图片', act: insertPicture },
  {
    icon: 'i-text-h-one',
    name: '标题',
    // Only level 1 counts. A tap on a heading of another level makes it level 1 rather than a
    // paragraph.
    on: (editor) => editor.isActive('heading', { level: 1 }),
    act: (editor) => edit(editor).toggleHeading({ level: 1 }).run(),
  },
  mark('i-text-subscript', '下标', 'subscript'),
  mark('i-text-superscript', '上标', 'superscript'),
  { icon: 'i-trash', name: '清空', act: (editor) => edit(editor).clearContent(true).run() },
  block('i-paragraph', '从右到左', 'direction', 'rtl', 'any'),
]
