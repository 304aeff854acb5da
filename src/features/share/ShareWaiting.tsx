import { observer } from "mobx-react-lite";
import { messageOf } from "../../api/ApiError";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import { useComeback } from "../../ui/useComeback";
import { LightGround } from "./LightGround";
import type { SharePageController } from "./SharePageController";
import styles from "./ShareWaiting.module.css";

interface Props {
  page: SharePageController;
  text: string;
}

/** In place of a shared post that isn't there yet, or can't be had. */
export const ShareWaiting = observer(({ page, text }: Props) => {
  const { error } = page.post;
  return (
    <LightGround>
      <div className={styles.place}>
        {error ? <Failure error={error} page={page} /> : <Loading text={text} />}
      </div>
    </LightGround>
  );
});

const Loading = ({ text }: { text: string }) => (
  <>
    <Spinner size={36} label={text} />
    <p>{text}</p>
  </>
);

function Failure({ error, page }: { error: unknown; page: SharePageController }) {
  const retry = () => page.retry();
  useComeback(error, retry);
  return (
    <>
      <span className={styles.sign}>
        <Icon name="warning" size={56} />
      </span>
      <h1>加载失败</h1>
      <p>{messageOf(error)}</p>
      <GradientButton className={styles.retry!} onClick={retry}>
        重试
      </GradientButton>
    </>
  );
}
