/*
 * Presents a new version and lets the person start the update or turn it down. The controller's
 * `mayBeRefused` governs the dismissible dialog, the leave guard and the refuse button alike, so
 * the three can't disagree. During an attempt a progress line takes the place of the buttons,
 * which also keeps a second attempt from being started here.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { AppUpdateInfo } from "../../api/version";
import { useLeaveGuard, usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import logo from "../../ui/assets/logo-mark.svg";
import { Dialog } from "../../ui/Dialog";
import { GradientButton } from "../../ui/GradientButton";
import { UpdateController } from "./UpdateController";
import styles from "./UpdateDialog.module.css";

export const UpdateDialog = observer(({ info }: { info: AppUpdateInfo }) => {
  const page = usePage();
  // The initialiser runs once per mounted dialog. A controller made on each render would forget
  // that an attempt is running or has failed.
  const [controller] = useState(() => new UpdateController(info));
  useLeaveGuard(() => controller.mayBeRefused);

  return (
    <Dialog label="发现新版本" dismissible={controller.mayBeRefused}>
      <div className={styles.content}>
        <img className={styles.logo} src={logo} alt="" width={72} height={72} />
        <h1>发现新版本</h1>
        <p className={styles.version}>V{info.versionName}</p>
        {info.content && <p className={styles.news}>{info.content}</p>}
        {controller.isInstalling ? (
          <p className={styles.progress} role="status">
            下载中...
          </p>
        ) : (
          <div className={styles.answers}>
            {controller.mayBeRefused && (
              <button type="button" className={styles.refuse} onClick={() => pages.remove(page)}>
                残忍拒绝
              </button>
            )}
            <GradientButton onClick={() => void controller.startUpdate()}>立即更新</GradientButton>
          </div>
        )}
      </div>
    </Dialog>
  );
});
