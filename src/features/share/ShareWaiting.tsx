/*
 * Fills a share page until its post is there, either with a spinner or with the failure and a way
 * to try again. The controller's error chooses between the two. Both the button and useComeback
 * call the same retry, which goes back to the controller.
 */
import { observer } from "mobx-react-lite";
import { messageOf } from "../../api/ApiError";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import { useComeback } from "../../ui/useComeback";
import { LightGround } from "./LightGround";
import type { SharePageController } from "./SharePageController";
import { ShareView } from "./ShareView";
import styles from "./ShareWaiting.module.css";

interface Props {
  page: SharePageController;
  text: string;
}

export const ShareWaiting = observer(({ page, text }: Props) => {
  const { error } = page.post;
  if (error) return <Failure error={error} page={page} />;
  return (
    <LightGround>
      <div className={styles.place}>
        <Spinner size={36} label={text} />
        <p>{text}</p>
      </div>
    </LightGround>
  );
});

/**
 * Uses the share frame without a post, so the app can still be opened when loading has failed. The
 * controller then decides from the error whether the post's id goes along.
 */
function Failure({ error, page }: { error: unknown; page: SharePageController }) {
  const retry = () => page.retry();
  // Hooks can't be called conditionally, so Failure is a component of its own, mounted only while
  // there is an error.
  useComeback(error, retry);
  return (
    <ShareView
      kind="image"
      onOpenApp={() => page.openApp()}
      stage={
        <div className={styles.place}>
          <span className={styles.sign}>
            <Icon name="warning" size={56} />
          </span>
          <h1>加载失败</h1>
          <p>{messageOf(error)}</p>
          <GradientButton className={styles.retry} onClick={retry}>
            重试
          </GradientButton>
        </div>
      }
    />
  );
}
