/*
 * Shows a row for each post on its way to the server, with its picture, progress, message and the
 * buttons that suit its state. `publishQueue` owns the tasks and the work under way: the rows only
 * read them and send taps back as a retry, a cancellation or a dismissal. `Gliding` wraps the card
 * and sets the height of its space from the measured content. Closing a row leads to the draft
 * box, or gives the post up for good if it couldn't be saved there and was never sent.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, useEffect, useRef, useState } from "react";
import { CachedImage } from "../../media/CachedImage";
import { LocalImage } from "../../media/LocalImage";
import { square } from "../../media/ShownSize";
import { confirm } from "../../ui/confirm";
import { decide } from "../../ui/decide";
import { listNames } from "../../ui/format/listNames";
import { Icon } from "../../ui/Icon";
import { useStill } from "../../ui/useStill";
import { getPostById } from "../calls/postById";
import { openPost } from "../openPost";
import { PUBLISH_SCOPE } from "./createPost";
import styles from "./PublishRowList.module.css";
import type { PublishStep } from "./publishPost";
import { pictureOf, type PublishItem } from "./PublishRequest";
import { publishQueue } from "./publishQueue";
import type { PublishTask } from "./PublishTask";

export interface PublishRowsProps {
  inCircle?: boolean;
}

/**
 * Holds names of steps and of task states together, since `Row` looks up the step under way first
 * and the state only without one. "failed" and "unsaved" are missing here, as their text comes
 * from `task.failure`.
 */
const MESSAGES: Partial<Record<PublishStep["name"] | PublishTask["state"], string>> = {
  queued: "好的文案和内容更容易被推荐哟！",
  uploading: "正在上传中",
  offline: "网络不可用，恢复后自动继续",
  publishing: "正在发布中",
  cancelled: "正在保存到草稿箱...",
  published: "请耐心等待审核通过，预计5-10分钟",
};

export const PublishRowList = observer(({ inCircle = false }: PublishRowsProps) => {
  // In a circle, posts with the home scope are left out. Elsewhere all tasks are shown.
  const tasks = publishQueue.tasks.filter(
    ({ request }) => !inCircle || request.scope !== PUBLISH_SCOPE.home,
  );
  return (
    <Gliding>
      {tasks.length > 0 && (
        <ul className={styles.card} aria-label="正在发布的作品">
          {tasks.map((task) => (
            <Row key={task.id} task={task} />
          ))}
        </ul>
      )}
    </Gliding>
  );
});

/** Lets what stands below glide to its new place when the rows come, change or go. */
function Gliding({ children }: { children: ReactNode }) {
  const content = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(0);
  // `children` is false without tasks. The height then goes to 0 at once, while the last rows stay
  // in place for the way out.
  const shown = useStill(children, !children);

  useEffect(() => {
    // Watches the inner element, because the outer one has its height set from this very number.
    // The observer also reports once when it starts, which gives the first height.
    const sizes = new ResizeObserver(() => setHeight(content.current!.offsetHeight));
    sizes.observe(content.current!);
    return () => sizes.disconnect();
  }, []);

  return (
    <div className={styles.space} style={{ height: children ? height : 0 }} data-empty={!children}>
      <div ref={content} className={styles.content}>
        {shown}
      </div>
    </div>
  );
}

const Row = observer(({ task }: { task: PublishTask }) => {
  const { id, request, state, postId } = task;
  // Only the task being worked on has a step and progress. The others that wait show 0%.
  const work = publishQueue.work?.taskId === id ? publishQueue.work : undefined;
  const hasFailed = state === "failed" || state === "unsaved";
  // A failure wins over any other text. A queued task whose upload has begun shows the text of
  // "uploading", not that of "queued".
  const message = task.failure ?? MESSAGES[work?.name ?? state];
  const title = state === "published" ? "发布成功" : hasFailed ? "发布失败" : "发布中";

  return (
    <li className={styles.row}>
      <span className={styles.picture}>
        <Thumbnail item={request.items[0]} />
        {state !== "published" && !hasFailed && <Ring progress={work?.progress ?? 0} />}
      </span>
      <div className={styles.texts} role="status">
        <h2>{title}</h2>
        <p>{message}</p>
      </div>
      {postId && (
        <button
          type="button"
          className={styles.open}
          aria-label="查看作品"
          onClick={() => void openById(postId)}
        />
      )}
      {hasFailed && (
        <button type="button" className={styles.retry} onClick={() => publishQueue.retry(id)}>
          重新发布
        </button>
      )}
      {(hasFailed || state === "queued") && (
        <button
          type="button"
          className={styles.close}
          aria-label="关闭"
          onClick={() => void close(task)}
        >
          <Icon name="close" size={18} />
        </button>
      )}
    </li>
  );
});

async function openById(postId: string): Promise<void> {
  await openPost({ post: await getPostById(postId) });
}

/**
 * Only a queued post brings up the question about cancelling. A failed one goes to the draft box
 * right away, and so does an unsaved one that the server may already have.
 */
async function close(task: PublishTask): Promise<void> {
  const { id, state, isSent } = task;
  if (state === "unsaved" && !isSent) return giveUp(task);
  const isCertain = state !== "queued" || (await askToCancel());
  if (isCertain) await publishQueue.cancelToDraft(id);
}

/**
 * Once dismissed, the post can't be found again, so the question names it, by its description if
 * it has no title.
 */
async function giveUp({ id, request: { title, description } }: PublishTask): Promise<void> {
  const once = await decide({
    title: "放弃这个作品？",
    text: `${listNames([title || description])}没能存入草稿箱，关闭后无法找回`,
    confirmLabel: "放弃",
  });
  // `dismiss` takes the decision itself, so it can't be called without an answer from the dialog.
  if (once) publishQueue.dismiss(id, once);
}

const askToCancel = () =>
  confirm({
    title: "取消发送保存至草稿箱？",
    text: "取消后可在草稿箱继续编辑",
    cancelLabel: "返回",
    confirmLabel: "确定",
    dismissible: false,
  });

function Thumbnail({ item }: { item: PublishItem | undefined }) {
  const latest = item && pictureOf(item);
  // Keeps the phone's picture once it is uploaded, as the uploaded one would first have to load.
  const [source, setSource] = useState(latest);
  // Setting state while rendering makes React render again at once. It can't loop, as it happens
  // only while there is no source. This lets a picture that becomes known later, such as a video's
  // cover, still appear.
  if (!source && latest) setSource(latest);
  const nothing = <span />;
  if (!source) return nothing;
  const look = { fit: "cover", placeholder: nothing, errorView: nothing } as const;
  // An address on the server starts with "http". Anything else is taken as a file on the phone.
  return source.startsWith("http") ? (
    <CachedImage url={source} shown={square(44)} {...look} />
  ) : (
    <LocalImage file={source} {...look} />
  );
}

function Ring({ progress }: { progress: number }) {
  // Expects a progress from 0 to 1. With a `pathLength` of 100, a dash is as long as its
  // percentage: 0.375 gives 38, so the dash covers 38 of 100 and the gap of 100 hides the rest.
  const percent = Math.round(progress * 100);
  return (
    <span className={styles.veil} role="progressbar" aria-label="发布进度" aria-valuenow={percent}>
      <svg width={28} height={28} viewBox="0 0 28 28" aria-hidden>
        <circle cx={14} cy={14} r={13} pathLength={100} />
        <circle cx={14} cy={14} r={13} pathLength={100} strokeDasharray={`${percent} 100`} />
      </svg>
      <b>{percent}%</b>
    </span>
  );
}
