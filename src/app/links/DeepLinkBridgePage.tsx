/*
 * Turns an outside link into the page it points to. While the target is being looked up a loading
 * page shows; once found, the target replaces this page on the stack. A failure is kept in state
 * and decides the view: a passing one offers a retry, any other shows a message with a way out.
 */
import { useEffect, useState } from "react";
import { messageOf, isPassing } from "../../api/ApiError";
import type { Target } from "../../kernel/Destination";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { GradientButton } from "../../ui/GradientButton";
import { LoadingPage } from "../../ui/LoadingPage";
import { LoadFailed } from "../../ui/NoData";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./DeepLinkBridgePage.module.css";
import { AppLinkNormalizer } from "./AppLinkNormalizer";
import { findTarget } from "./findTarget";
import { routeInLink } from "./routeInLink";

export function DeepLinkBridgePage({ rawLink }: { rawLink: string }) {
  const page = usePage();
  const [failure, setFailure] = useState<unknown>();

  useEffect(() => {
    // Keeps a failed lookup from running again by itself. Retrying clears the failure, which is a
    // dependency, and so starts the effect anew.
    if (failure) return;
    // A lookup that finds no target counts as a failure too, with an error that has no message.
    const follow = (target: Target | undefined) =>
      target ? pages.replace(page, target.location, target.args) : setFailure(new Error());
    // When the normalizer finds no link, the raw text itself is tried as a route.
    const route = routeInLink(AppLinkNormalizer.normalizeToAppLink(rawLink) ?? rawLink);
    findTarget(route ?? "", "outside").then(follow, setFailure);
  }, [page, rawLink, failure]);

  if (!failure) return <LoadingPage ground="white" />;
  if (!isPassing(failure))
    return <DeepLinkError reason={messageOf(failure, "")} rawLink={rawLink} />;
  return (
    <main className={styles.page}>
      <TitleBar />
      <LoadFailed error={failure} onRetry={() => setFailure(undefined)} />
    </main>
  );
}

/**
 * An empty reason leaves its paragraph out. The button goes back if the page stack has begun, and
 * otherwise leads to the home page.
 */
function DeepLinkError({ reason, rawLink }: { reason: string; rawLink: string }) {
  return (
    <main className={styles.page}>
      <TitleBar title="页面访问错误" />
      <div className={styles.message}>
        <h2>当前深链暂时无法打开</h2>
        {reason && <p>{reason}</p>}
        <small>{rawLink}</small>
        {pages.isBegun() ? (
          <GradientButton onClick={() => void pages.back()}>返回</GradientButton>
        ) : (
          <GradientButton onClick={goHome}>返回首页</GradientButton>
        )}
      </div>
    </main>
  );
}

/**
 * Resets the stack to the home page instead of going back.
 */
function goHome() {
  CustomSnackBar.showCenterToast("已返回首页");
  pages.reset("/home");
}
