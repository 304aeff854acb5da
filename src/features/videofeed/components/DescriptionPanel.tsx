/*
 * Shows who made a video and what it says, with a follow button, an AI notice and a button for
 * making a similar one. That last button needs a post marked as an action that isn't private. Long
 * text either opens elsewhere through onExpand or unfolds in place.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { FollowButton } from "../../../posts/people/FollowButton";
import { createSame } from "../../../generation/createSame";
import type { Post } from "../../../posts/Post";
import { ownProfile } from "../../../services/ownProfile";
import { S } from "../../../i18n/S";
import { countCharacters } from "../../../ui/format/countCharacters";
import styles from "./DescriptionPanel.module.css";

/**
 * The longest description, as measured by countCharacters, that counts as short: 60 stays whole,
 * 61 gets the fold mark.
 */
const SHORT = 60;

interface Props {
  post: Post;
  isPrivate: boolean;
  onAuthor: () => void;
  /** Opens the whole text in the comments sheet. Without this function, the text unfolds in place. */
  onExpand?: (() => void) | undefined;
}

export const DescriptionPanel = observer(({ post, isPrivate, onAuthor, onExpand }: Props) => {
  const { author, userId, title, description, isMadeByAi } = ownProfile.signed(post);
  const name = author.name.replaceAll("@", "").trim() || S.appName;

  return (
    <div className={styles.panel}>
      <div className={styles.author}>
        <button type="button" onClick={onAuthor}>
          <CustomAvatar url={author.avatarUrl} name={name} size={32} />
          <strong>{name}</strong>
        </button>
        <FollowButton userId={userId} name={author.name} isFilled />
      </div>
      {(title || description) && <Words title={title} text={description} onExpand={onExpand} />}
      {isMadeByAi && <small>作者声明：内容由AI生成</small>}
      {post.isAction && !isPrivate && (
        <button type="button" className={styles.same} onClick={() => void createSame(post)}>
          做同款
        </button>
      )}
    </div>
  );
});

interface WordsProps {
  title: string;
  text: string;
  onExpand: (() => void) | undefined;
}

/** A button that holds the whole text, since the word 展开 alone is too small for a finger. */
function Words({ title, text, onExpand }: WordsProps) {
  // Changes only when there is no onExpand. With one, the text here stays folded and the label
  // stays 展开.
  const [isOpen, setOpen] = useState(false);
  // Only the description is measured, so a long title alone doesn't make the text foldable. Short
  // text without onExpand disables the button, as a tap would have nothing to open.
  const isLong = countCharacters(text) > SHORT;
  return (
    <button
      type="button"
      className={styles.words}
      data-folded={isLong && !isOpen}
      disabled={!onExpand && !isLong}
      onClick={onExpand ?? (() => setOpen(!isOpen))}
    >
      {title && <strong>{title}</strong>}
      {text && <span>{text}</span>}
      {isLong && <i>{isOpen ? "收起" : "展开"}</i>}
    </button>
  );
}
