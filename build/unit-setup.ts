/** What unit tests find of the app's page: the frame that toasts and dialogs are drawn into. */
document.body.innerHTML = '<div id="frame"></div>'
