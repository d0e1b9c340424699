import type { NodeTransform } from '@vue/compiler-core'
import type { Plugin } from 'postcss'

/*
 * `rpx` is the app's unit for lengths: 750rpx is the width of the screen. The build converts it to
 * `calc(var(--rpx) * …)`, because browsers don't know this unit.
 */

const convertRpx = (value: string) => value.replace(/(-?[\d.]+)rpx\b/g, 'calc(var(--rpx) * $1)')

/** Converts lengths in Vant's styles, which are designed for a screen of 375px. */
function convertVantPixels(value: string) {
  return value.replace(/(-?[\d.]+)px\b/g, (length, pixels: string) => {
    const isThinLine = Math.abs(Number(pixels)) <= 1
    return isThinLine ? length : `calc(var(--rpx) * ${Number(pixels) * 2})`
  })
}

/** PostCSS plugin that converts `rpx` in stylesheets. It also makes Vant's components scale with the screen. */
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
  for (const prop of 'props' in node ? node.props : []) {
    if (!('exp' in prop) || !prop.exp || !('content' in prop.exp) || !('arg' in prop) || !prop.arg) continue
    const isStyle = 'content' in prop.arg && prop.arg.content === 'style'
    if (isStyle) prop.exp.content = convertRpx(prop.exp.content)
  }
}
