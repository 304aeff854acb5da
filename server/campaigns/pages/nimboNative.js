/**
 * Lets a web page talk to the app that shows it. `NimboNative.postMessage` takes JSON text, and the page
 * defines `NimboBridge._handleNativeCallback` for the replies.
 */
const CALLBACK = "_handleNativeCallback";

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
  // A page from the browser's back-forward cache comes back without running its scripts again.
  addEventListener("pageshow", ({ persisted }) => {
    if (!persisted) return;
    tellAddress();
    tellTitle();
  });
}
