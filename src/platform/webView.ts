import { showOverlay } from '@/common/overlays'

/** Shows an outside page over the whole app, in a browser of its own, until the user closes it. Phones only. */
export async function openWebView(url: string) {
  const { DefaultWebViewOptions, InAppBrowser } = await import('@capacitor/inappbrowser')
  const { android } = DefaultWebViewOptions
  // The back key leaves: pages that move on by themselves would never let anybody out.
  const options = { ...DefaultWebViewOptions, closeButtonText: '关闭', android: { ...android, hardwareBack: false } }
  await showOverlay((done) => {
    const closed = InAppBrowser.addListener('browserClosed', () => done())
    InAppBrowser.openInWebView({ url, options }).catch(() => done())
    return () => {
      void closed.then((listener) => listener.remove())
      InAppBrowser.close().catch(() => {})
    }
  })
}
