import { NodeTypes, type NodeTransform } from '@vue/compiler-core'
import type { Plugin } from 'postcss'

/*
 * `rpx` is the app's unit for lengths: 750rpx is the width of the screen. The build converts it to
 * `calc(var(--rpx) * …)`, because browsers don't know this unit.
 */

const convertRpx = (value: string) => value.replace(/(-?[\d.]+)rpx\b/g, 'calc(var(--rpx) * $1)')

/** Makes Vant's components scale with the screen. They are designed for a width of 375px, so 1px becomes 2rpx. */
function convertVantPixels(value: string) {
  return value.replace(/(-?[\d.]+)px\b/g, (length, pixels: string) => {
    // Borders and other lines of 1px stay thin on every screen.
    const isThinLine = Math.abs(Number(pixels)) <= 1
    return isThinLine ? length : `calc(var(--rpx) * ${Number(pixels) * 2})`
  })
}

/** PostCSS plugin that converts `rpx` in the app's stylesheets, and `px` in those of Vant. */
export function rpxPlugin(): Plugin {
  return {
    postcssPlugin: 'rpx',
    Declaration(declaration) {
      const { value } = declaration
      const isFromVant = declaration.source?.input.file?.includes('node_modules/vant/')
      if (value.includes('rpx')) declaration.value = convertRpx(value)
      else if (isFromVant && value.includes('px') && !value.includes('url(')) {
        declaration.value = convertVantPixels(value)
      }
    },
  }
}

/** Converts `rpx` in the `style` attributes and bindings of Vue templates, such as `<Pic style="width: 96rpx" />`. */
export const convertRpxInTemplate: NodeTransform = (node) => {
  if (node.type !== NodeTypes.ELEMENT) return
  for (const prop of node.props) {
    // Vue has already converted `style` attributes to bindings.
    if (prop.type !== NodeTypes.DIRECTIVE) continue
    const { arg, exp } = prop
    const isStyleBinding = arg && 'content' in arg && arg.content === 'style'
    if (isStyleBinding && exp && 'content' in exp) exp.content = convertRpx(exp.content)
  }
}
