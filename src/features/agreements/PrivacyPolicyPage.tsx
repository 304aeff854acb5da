/*
 * Shows the privacy policy, a web page, in a sandboxed frame, with a retry view if it couldn't be
 * loaded offline. Retrying sets the state back to loading, which mounts a new frame.
 */
import { useState } from "react";
import { pages } from "../../kernel/PageStack";
import { LoadFailed } from "../../ui/NoData";
import { TitleBar } from "../../ui/TitleBar";
import { PolicyFrame } from "./PolicyFrame";
import styles from "./PrivacyPolicyPage.module.css";

const RIGHTS = "allow-scripts allow-same-origin";

export function PrivacyPolicyPage() {
  const [policy] = useState(() => new PolicyFrame());
  const [state, setState] = useState<"loading" | "shown" | "lost">("loading");
  const isLoading = state === "loading";

  function onLoad() {
    // A newly loaded page has a navigation object of its own, so the links must be watched anew
    // after each load.
    policy.watchLinks();
    setState(policy.isLost ? "lost" : "shown");
  }

  // The back arrow first goes back within the frame; once that isn't possible, it leaves the page.
  return (
    <main className={styles.page}>
      <TitleBar title="隐私政策" onBack={() => policy.goBack() || void pages.back()} />
      <div className={styles.web} aria-busy={isLoading}>
        {state === "lost" ? (
          <LoadFailed onRetry={() => setState("loading")} />
        ) : (
          <iframe
            ref={policy.attach}
            title="隐私政策"
            src={policy.address}
            sandbox={RIGHTS}
            onLoad={onLoad}
          />
        )}
        {isLoading && <div className={styles.progress} role="progressbar" aria-label="加载中" />}
      </div>
    </main>
  );
}
