/*
 * Invites a visitor to open or install the app, with a short list of its features above two
 * buttons. Both buttons call the DownloadGuideController that the page makes for itself. Its
 * isBusy disables them together while either is at work, and its notice or error appears above
 * them. The page does nothing with postId but hand it to the controller, which uses it when the
 * app is opened.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { environment } from "../../api/environment";
import logo from "../../ui/assets/logo-mark.svg";
import { Icon, type IconName } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import styles from "./AppDownloadGuidePage.module.css";
import { DownloadGuideController } from "./DownloadGuideController";
import { LightGround } from "./LightGround";

/**
 * The title also serves as the key of its list item, so no two may be the same.
 */
const FEATURES: readonly { icon: IconName; title: string; text: string }[] = [
  { icon: "film", title: "海量短剧", text: "精选优质短剧内容" },
  { icon: "write", title: "AI创作", text: "智能生成创意内容" },
  { icon: "share", title: "轻松分享", text: "一键分享精彩瞬间" },
];

export const AppDownloadGuidePage = observer(({ postId }: { postId: string }) => {
  // Built from the first postId and kept while the page is mounted, so messages and the busy state
  // outlast a redraw. Showing another post takes a new mount.
  const [guide] = useState(() => new DownloadGuideController(postId));
  // Reading these during render is what makes the observer redraw when they change. Both texts are
  // empty when there is nothing to say, and then no status line is drawn; an error wins over a
  // notice.
  const { isBusy, notice, error } = guide;
  return (
    <LightGround>
      <div className={styles.page}>
        <header className={styles.head}>
          <img src={logo} alt="" width={80} height={80} />
          <h1>澜朵 - 短剧创作平台</h1>
          <p>发现更多精彩内容</p>
        </header>
        <ul className={styles.features}>
          {FEATURES.map(({ icon, title, text }) => (
            <li key={title}>
              <span className={styles.sign}>
                <Icon name={icon} size={22} />
              </span>
              <strong>{title}</strong>
              <span>{text}</span>
            </li>
          ))}
        </ul>
        <div className={styles.ways}>
          {(error || notice) && (
            <p role="status" className={error ? styles.error : styles.notice}>
              {error || notice}
            </p>
          )}
          <button
            type="button"
            className={styles.open}
            disabled={isBusy}
            onClick={() => void guide.openApp()}
          >
            {isBusy ? <Spinner size={20} label="请稍候" /> : "打开应用"}
          </button>
          <button
            type="button"
            className={styles.download}
            disabled={isBusy}
            onClick={() => void guide.install()}
          >
            下载应用
          </button>
        </div>
        <footer className={styles.foot}>
          或在浏览器中访问 {new URL(environment.h5BaseUrl).host}
        </footer>
      </div>
    </LightGround>
  );
});
