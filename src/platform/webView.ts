import { showOverlay } from '@/common/overlays'

/** Shows a website above the whole app, and waits until the user closes it. Only works in the phone app. */
export async function openWebView(url: string) {
  const { DefaultWebViewOptions, InAppBrowser } = await import('@capacitor/inappbrowser')
  const android = {
    ...DefaultWebViewOptions.android,
    // Let the back button close the website instead of going back within it. Otherwise the user couldn't leave a
    // website that redirects to another page as soon as it opens.
    hardwareBack: false,
  }
  const options = { ...DefaultWebViewOptions, closeButtonText: '关闭', android }
  await showOverlay((done) => {
    const closeListener = InAppBrowser.addListener('browserClosed', () => done())
    InAppBrowser.openInWebView({ url, options }).catch(() => done())
    return function closeWebView() {
      void closeListener.then((listener) => listener.remove())
      InAppBrowser.close().catch(() => {})
    }
  })
}
