/*
 * Draws one comment, either top-level or a reply, with the ways to act on it. The buttons of the
 * row and the menu behind a long press share the same local functions, which leave replying to the
 * draft and deleting to the thread. The row also scrolls into sight and is marked while the thread
 * points it out.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { CustomAvatar } from "../../media/CustomAvatar";
import { ownProfile } from "../../services/ownProfile";
import { ActionSheet, type Choice } from "../../ui/ActionSheet";
import { copyAndTell } from "../../ui/copyAndTell";
import { decide } from "../../ui/decide";
import { formatCirclePostDisplayTime } from "../../ui/format/formatFollowFeedTime";
import { listNames } from "../../ui/format/listNames";
import { UsernameDisplay } from "../../ui/format/UsernameDisplay";
import { keepInSight } from "../../ui/keepInSight";
import { useLongPress } from "../../ui/useLongPress";
import { openPersonPage } from "../people/openPersonPage";
import type { Comment } from "./Comment";
import styles from "./CommentItem.module.css";
import { CommentLikeButton } from "./CommentLikeButton";
import { CommentText } from "./CommentText";
import type { CommentThreadController } from "./CommentThreadController";

interface Props {
  comment: Comment;
  thread: CommentThreadController;
}

/**
 * Choosing between two elements here keeps the hooks of `Row` unconditional. When a shown comment
 * becomes deleted, `Row` is unmounted and its effects are cleaned up.
 */
export const CommentItem = observer(({ comment, thread }: Props) =>
  comment.isDeleted ? (
    <p className={styles.deleted}>该评论已删除</p>
  ) : (
    <Row comment={comment} thread={thread} />
  ),
);

const Row = observer(({ comment, thread }: Props) => {
  const { author, content, region } = ownProfile.signed(comment);
  const row = useLongPress<HTMLElement>(() => void openMenu());
  const isPointedOut = thread.highlightedId === comment.id;
  const isOwn = thread.isOwn(comment);
  const answer = () => thread.draft.answer(comment);

  // Runs once the row is in the document, and again if the highlight arrives later. What
  // `keepInSight` returns becomes the cleanup, so it is called when the highlight ends or the row
  // goes.
  useEffect(() => {
    return isPointedOut && row.current ? keepInSight(row.current) : undefined;
  }, [row, isPointedOut]);

  const copy = () => copyAndTell(content);

  // Nothing is deleted unless the question yields a value, and that value is passed on with the
  // deletion.
  async function remove() {
    const once = await decide({ title: "是否删除该评论？", text: listNames([content]) });
    if (once) await thread.delete(comment, once);
  }

  // The value of each choice is the function to run, so the sheet's answer can be called directly.
  // It may be missing, and then nothing happens.
  async function openMenu() {
    const choices: Choice<() => unknown>[] = [
      { label: "回复", value: answer },
      { label: "复制", value: copy },
    ];
    if (isOwn) choices.push({ label: "删除", value: remove });
    const go = await ActionSheet.show(choices);
    await go?.();
  }

  // The end of the animation ends the highlight, so no timer has to match the length set in the
  // styles. React writes a false data attribute as "false" instead of leaving it out, so selectors
  // have to test the value, not the presence.
  return (
    <article
      ref={row}
      className={styles.row}
      data-reply={comment.rootId !== undefined}
      data-pointed-out={isPointedOut}
      onAnimationEnd={() => isPointedOut && thread.finishHighlight()}
    >
      <button
        type="button"
        className={styles.avatar}
        aria-label={`${author.name}的主页`}
        onClick={() => openPersonPage(author)}
      >
        <CustomAvatar url={author.avatarUrl} name={author.name} size={comment.rootId ? 24 : 36} />
      </button>
      <div className={styles.body}>
        <p className={styles.name}>
          {UsernameDisplay.toFriendlyUsername(author.name)}
          {comment.isByPostAuthor && <em>作者</em>}
        </p>
        <CommentText comment={comment} onTap={answer} />
        <footer>
          <span>
            {formatCirclePostDisplayTime(comment.createdAt)}
            {region && ` · ${region}`}
          </span>
          <button type="button" onClick={answer}>
            回复
          </button>
          {isOwn && (
            <button type="button" onClick={() => void remove()}>
              删除
            </button>
          )}
        </footer>
      </div>
      <CommentLikeButton comment={comment} onLike={() => void thread.like(comment)} />
    </article>
  );
});
