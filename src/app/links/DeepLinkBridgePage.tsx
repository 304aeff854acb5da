import { useEffect, useState } from "react";
import type { Target } from "../../kernel/Destination";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { GradientButton } from "../../ui/GradientButton";
import { LoadingView } from "../../ui/LoadingView";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./DeepLinkBridgePage.module.css";
import { AppLinkNormalizer } from "./AppLinkNormalizer";
import { findTarget } from "./findTarget";
import { routeInLink } from "./routeInLink";

/** Finds the page that a link stands for, and gives it this one's place. */
export function DeepLinkBridgePage({ rawLink }: { rawLink: string }) {
  const page = usePage();
  const [hasFailed, setFailed] = useState(false);

  useEffect(() => {
    const follow = (target: Target | undefined) =>
      target ? pages.replace(page, target.location, target.args) : setFailed(true);
    const route = routeInLink(AppLinkNormalizer.normalizeToAppLink(rawLink) ?? rawLink);
    findTarget(route ?? "", "outside").then(follow, () => setFailed(true));
  }, [page, rawLink]);

  return hasFailed ? <DeepLinkError rawLink={rawLink} /> : <LoadingView />;
}

function DeepLinkError({ rawLink }: { rawLink: string }) {
  return (
    <main className={styles.page}>
      <TitleBar title="页面访问错误" />
      <div className={styles.message}>
        <h2>当前深链暂时无法打开</h2>
        <p>{rawLink}</p>
        <GradientButton onClick={goHome}>返回首页</GradientButton>
      </div>
    </main>
  );
}

function goHome() {
  CustomSnackBar.showCenterToast("已返回首页");
  pages.reset("/home");
}
