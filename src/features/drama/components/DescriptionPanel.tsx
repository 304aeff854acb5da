/*
 * Shows who made a video and what they say about it, reading the words from the post as
 * ownProfile.signed returns it. Title, description, AI notice and the button for making the same
 * appear only when their fields call for them. The description goes to Description, which keeps
 * its own folded state and leaves unfolding to the caller when onExpand is given.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { FollowButton } from "../../../posts/people/FollowButton";
import { createSame } from "../../../posts/publish/createSame";
import type { Post } from "../../../posts/Post";
import { ownProfile } from "../../../services/ownProfile";
import { S } from "../../../i18n/S";
import { countCharacters } from "../../../ui/format/countCharacters";
import styles from "./DescriptionPanel.module.css";

/** A longer description is folded. */
const SHORT = 60;
/**
 * Zero is the value that means yes, so the field is compared with this constant. A plain truth
 * test would show the notice on the wrong videos, and a missing value shows none.
 */
const MADE_BY_AI = 0;

interface Props {
  post: Post;
  isPrivate: boolean;
  onAuthor: () => void;
  /** Opens the whole text elsewhere; without it the text unfolds here. */
  onExpand?: (() => void) | undefined;
}

/** Who made the video, and what they say about it. */
export const DescriptionPanel = observer(({ post, isPrivate, onAuthor, onExpand }: Props) => {
  const { author, userId, title, description, isAi } = ownProfile.signed(post);
  const name = author.name.replaceAll("@", "").trim() || S.appName;

  return (
    <div className={styles.panel}>
      <div className={styles.author}>
        <button type="button" onClick={onAuthor}>
          <CustomAvatar url={author.avatarUrl} name={name} size={32} />
          <strong>{name}</strong>
        </button>
        <FollowButton userId={userId} name={author.name} isFollowed={author.isFollowed} />
      </div>
      {title && <h2>{title}</h2>}
      {description && <Description text={description} onExpand={onExpand} />}
      {isAi === MADE_BY_AI && <small>作者声明：内容由AI生成</small>}
      {post.isAction && !isPrivate && (
        <button type="button" className={styles.same} onClick={() => void createSame(post)}>
          做同款
        </button>
      )}
    </div>
  );
});

function Description({ text, onExpand }: { text: string; onExpand: (() => void) | undefined }) {
  const [isOpen, setOpen] = useState(false);
  // Exactly 60 characters stay a plain paragraph, 61 are folded. The return stands after useState
  // because hooks must run on each render, also when the text changes its length.
  if (countCharacters(text) <= SHORT) return <p>{text}</p>;

  return (
    <>
      <div className={styles.folded} data-open={isOpen}>
        <p>{text}</p>
        {!isOpen && (
          <button type="button" onClick={onExpand ?? (() => setOpen(true))}>
            展开
          </button>
        )}
      </div>
      {isOpen && (
        <button type="button" className={styles.fold} onClick={() => setOpen(false)}>
          收起
        </button>
      )}
    </>
  );
}
