/*
 * Shows an activity's web page in a sandboxed frame, or a retry view or an offer to open the
 * browser instead, as the controller's state says. While loading, the frame is rendered along with
 * the loading view, so the page loads during the controller's check of the server. Own pages load
 * by their address. A foreign page sits in an object inside a small wrapper document, whose script
 * passes a load error on to the frame element, where the controller listens.
 */
import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { LoadingView } from "../../ui/LoadingView";
import { LoadFailed, NoData } from "../../ui/NoData";
import { TitleBar } from "../../ui/TitleBar";
import { UrlOpen } from "../../ui/UrlOpen";
import { GradientButton } from "../../ui/GradientButton";
import styles from "./ActivityWebViewPage.module.css";
import tellRefusal from "./tellRefusal.js?url&no-inline";
import { type Activity, ActivityWebViewController } from "./ActivityWebViewController";

/** `allow-same-origin` is why `ActivityRoute` refuses addresses on the app's own origin. */
const RIGHTS =
  "allow-scripts allow-same-origin allow-forms allow-popups allow-popups-to-escape-sandbox";

export const ActivityWebViewPage = observer((activity: Activity) => {
  const page = usePage();
  // The controller doesn't know the page stack, so it gets a function that removes this page.
  const controller = usePageController(
    () => new ActivityWebViewController(activity, () => pages.remove(page)),
  );
  // The frame's key is `openings`, so a retry makes React replace the element instead of reusing
  // it. At 0, before the first opening, there is no frame.
  const { openings, root, isOwn, state, title } = controller;

  return (
    <main className={styles.page}>
      <TitleBar title={title} onBack={() => controller.goBack()} />
      <div className={styles.web}>
        {openings > 0 && (state === "loading" || state === "shown") && (
          <iframe
            key={openings}
            ref={controller.setFrame}
            title={title}
            {...(isOwn ? { src: root } : { srcDoc: frameFor(root) })}
            sandbox={RIGHTS}
            data-shown={state === "shown"}
            onLoad={() => controller.onFrameLoaded()}
          />
        )}
        {state === "loading" && <LoadingView />}
        {state === "failed" && <LoadFailed onRetry={() => void controller.openRoot()} />}
        {state === "refused" && (
          <NoData picture="unfound" text="这个网页不能在应用内显示">
            <GradientButton onClick={() => UrlOpen.openUrlWithErrorHandling(root)}>
              在浏览器中打开
            </GradientButton>
          </NoData>
        )}
      </div>
    </main>
  );
});

/** An `object` reports when the page refuses to be framed. */
function frameFor(address: string): string {
  // The ampersands go first; otherwise the ones that the quote's replacement brings in would be
  // escaped again. An unescaped quote would end the attribute early.
  const url = address.replaceAll("&", "&amp;").replaceAll('"', "&quot;");
  return `<!doctype html>
    <style>body { margin: 0 } object { position: fixed; width: 100%; height: 100% }</style>
    <script src="${tellRefusal}"></script>
    <object type="text/html" data="${url}"></object>`;
}
