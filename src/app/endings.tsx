/*
 * Holds the two screens on which the app comes to a halt: one after consent is refused, the other
 * for a page that couldn't open. Both offer a reload as the way on.
 */
import { useEffect, useState } from "react";
import { pages } from "../kernel/PageStack";
import { hasNewBuild } from "../platform/installNewBuild";
import logo from "../ui/assets/logo-mark.svg";
import { GradientButton } from "../ui/GradientButton";
import styles from "./endings.module.css";

const reload = () => window.location.reload();

export function ClosedScreen() {
  return (
    <main className={styles.screen}>
      <img className={styles.logo} src={logo} alt="" width={80} height={80} />
      <h1>澜朵已关闭</h1>
      <p>同意用户协议与隐私政策后才能使用澜朵</p>
      <GradientButton className={styles.button} onClick={reload}>
        重新打开
      </GradientButton>
    </main>
  );
}

const NO_NETWORK = "请检查网络后重试";

async function reasonOfFailure(): Promise<string> {
  try {
    // A check that fails is taken as a sign that the network is down.
    return (await hasNewBuild()) ? "澜朵有新版本，重试即可更新" : "请重试，或稍后再来";
  } catch {
    return NO_NETWORK;
  }
}

export function FailedPage() {
  // Offline, the reason shows at once. Online it starts empty, and a non-breaking space keeps the
  // line's height until the check answers, so the button below doesn't jump.
  const [reason, setReason] = useState(navigator.onLine ? "" : NO_NETWORK);
  useEffect(() => void reasonOfFailure().then(setReason), []);
  return (
    <main className={styles.screen}>
      <h1>页面打开失败</h1>
      <p>{reason || "\u00a0"}</p>
      <GradientButton className={styles.button} onClick={reload}>
        重试
      </GradientButton>
      {pages.entries.length > 1 && (
        <button type="button" className={styles.back} onClick={() => pages.close()}>
          返回
        </button>
      )}
    </main>
  );
}
