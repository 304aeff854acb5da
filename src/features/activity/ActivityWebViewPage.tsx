import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { LoadingView } from "../../ui/LoadingView";
import { LoadFailed } from "../../ui/NoData";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./ActivityWebViewPage.module.css";
import { type Activity, ActivityWebViewController } from "./ActivityWebViewController";

/**
 * The page keeps the rights of its own origin, which is never the app's: readers of links see to that.
 * It can't lead the app itself elsewhere.
 */
const RIGHTS =
  "allow-scripts allow-same-origin allow-forms allow-popups allow-popups-to-escape-sandbox";

/** A campaign, or any other page of the web, inside the app. */
export const ActivityWebViewPage = observer((activity: Activity) => {
  const page = usePage();
  const controller = usePageController(
    () => new ActivityWebViewController(activity, () => pages.remove(page)),
  );
  const { openings, root, state, title } = controller;

  return (
    <main className={styles.page}>
      <TitleBar title={title} onBack={() => controller.goBack()} />
      <div className={styles.web}>
        {openings > 0 && state !== "failed" && (
          <iframe
            key={openings}
            ref={controller.setFrame}
            title={title}
            src={root}
            sandbox={RIGHTS}
            data-shown={state === "shown"}
            onLoad={() => void controller.onFrameLoaded()}
          />
        )}
        {state === "loading" && <LoadingView />}
        {state === "failed" && <LoadFailed onRetry={() => controller.openRoot()} />}
      </div>
    </main>
  );
});
