/*
 * Lays out a share page with a stage, a bar that names the app and offers to open it, and a foot
 * for tools and the post's words. The contents come in as nodes, so one frame serves the pictures,
 * the video and the failed load alike.
 */
import type { ReactNode } from "react";
import type { SharedKind } from "../../posts/share/sharedPost";
import type { Post } from "../../posts/Post";
import logo from "../../ui/assets/logo-mark.svg";
import { GradientButton } from "../../ui/GradientButton";
import { LightGround } from "./LightGround";
import { PostWords } from "./PostWords";
import styles from "./ShareView.module.css";

interface Props {
  kind: SharedKind;
  stage: ReactNode;
  /**
   * May be missing while the post loads or after a failure. The words are then left out, and the
   * avatar with them, as it is drawn only inside them.
   */
  post?: Post | undefined;
  avatar?: ReactNode;
  tools?: ReactNode;
  onOpenApp?: () => void;
}

/** Hooks aren't allowed here, since `drawView` also draws this view without React. */
export const ShareView = ({ kind, stage, post, avatar, tools, onOpenApp }: Props) => (
  <LightGround>
    <div className={styles.page} data-kind={kind}>
      <div className={styles.stage}>{stage}</div>
      <header className={styles.app}>
        <img src={logo} alt="" />
        <p>
          <strong>澜朵 - 短剧创作平台</strong>
          <span>发现更多精彩内容</span>
        </p>
        <GradientButton className={styles.open} onClick={onOpenApp}>
          打开
        </GradientButton>
      </header>
      <footer className={styles.foot}>
        {tools}
        {post && <PostWords post={post} avatar={avatar} />}
      </footer>
    </div>
  </LightGround>
);
