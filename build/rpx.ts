import type { NodeTransform } from '@vue/compiler-core'
import type { Plugin } from 'postcss'

/**
 * The layout unit: 750rpx is the width of the screen. The UI kit is drawn for 375 px, so its own
 * sizes scale with the pages.
 */
export function rpx(): Plugin {
  const unit = (value: string, name: string, factor: number) =>
    value.replace(new RegExp(`(-?[\\d.]+)${name}\\b`, 'g'), (all, number: string) =>
      name === 'px' && Math.abs(Number(number)) <= 1 ? all : `calc(var(--rpx) * ${Number(number) * factor})`,
    )
  return {
    postcssPlugin: 'rpx',
    Declaration(declaration) {
      const { value } = declaration
      const kit = declaration.source?.input.file?.includes('node_modules/vant/')
      if (value.includes('rpx')) declaration.value = unit(value, 'rpx', 1)
      else if (kit && value.includes('px') && !value.includes('url(')) declaration.value = unit(value, 'px', 2)
    },
  }
}

/** The same unit in a template: `<Pic style="width: 96rpx" />`. */
export const rpxStyles: NodeTransform = (node) => {
  for (const prop of 'props' in node ? node.props : []) {
    if (!('exp' in prop) || !prop.exp || !('content' in prop.exp) || !('arg' in prop) || !prop.arg) continue
    if ('content' in prop.arg && prop.arg.content === 'style') {
      prop.exp.content = prop.exp.content.replace(/(-?[\d.]+)rpx\b/g, 'calc(var(--rpx) * $1)')
    }
  }
}
