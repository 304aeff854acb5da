/**
 * What the app gives its web pages: `NimboNative.postMessage` takes a message as JSON, and replies come to
 * `NimboBridge._handleNativeCallback`, which a page defines itself. A module, to be loaded before the page's own.
 */
const CALLBACK = "_handleNativeCallback";

/** Shows this page in a frame; a page in a tab of its own has no app. */
const app = window.parent;

function tell(method, params) {
  app.postMessage(JSON.stringify({ method, params }), "*");
}

function tellAddress() {
  const canGoBack = window.navigation?.canGoBack ?? false;
  tell("bridge.urlChange", { url: location.href, canGoBack });
}

function tellTitle() {
  if (document.title) tell("bridge.titleChange", { title: document.title, url: location.href });
}

/** Pages of other hosts can't speak to the app, so it shows them itself, but for what a form leads to. */
function leaveToApp(event) {
  const { destination, formData, navigationType } = event;
  if (!destination.sameDocument) tell("bridge.part");
  const url = new URL(destination.url);
  const isElsewhere = url.origin !== location.origin && /^https?:$/.test(url.protocol);
  if (!isElsewhere || formData || navigationType === "traverse") return;
  event.preventDefault();
  tell("bridge.leave", { url: url.href });
}

function hear({ source, data }) {
  if (source !== app) return;
  if (data?.method === "bridge.back") history.back();
  else window.NimboBridge?.[CALLBACK]?.(data);
}

if (app !== window) {
  window.NimboNative = { postMessage: (message) => app.postMessage(message, "*") };
  addEventListener("message", hear);

  tellAddress();
  tellTitle();
  window.navigation?.addEventListener("currententrychange", tellAddress);
  window.navigation?.addEventListener("navigate", leaveToApp);
  const changes = { childList: true, characterData: true, subtree: true };
  new MutationObserver(tellTitle).observe(document.head, changes);
  // A page that the browser kept comes back as it was, without running anew.
  addEventListener("pageshow", ({ persisted }) => {
    if (!persisted) return;
    tellAddress();
    tellTitle();
  });
}
