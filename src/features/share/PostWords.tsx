/*
 * Draws the title, text and author line of a post, leaving out a title or text that is empty. The
 * avatar comes in as a finished node, so the caller decides how it is made.
 */
import type { ReactNode } from "react";
import { now } from "../../kernel/clock";
import { wordsIn } from "../../posts/wordsIn";
import type { Post } from "../../posts/Post";
import { formatAge } from "../../ui/format/formatAge";
import { UsernameDisplay } from "../../ui/format/UsernameDisplay";
import styles from "./PostWords.module.css";

/** Hooks aren't allowed here, since `drawView` also draws this view without React. */
export function PostWords({ post, avatar }: { post: Post; avatar: ReactNode }) {
  // An empty aiPromptSummary object means that the post gets no mark for generated content.
  const { title, aiPromptSummary, author } = post;
  const text = wordsIn(post);
  return (
    <div className={styles.words}>
      {Object.keys(aiPromptSummary).length > 0 && <span className={styles.generated}>AI生成</span>}
      {title && <h1>{title}</h1>}
      {text && <p>{text}</p>}
      <div className={styles.author}>
        <span className={styles.avatar}>{avatar}</span>
        <strong>{UsernameDisplay.toFriendlyUsername(author.name)}</strong>
        <time>{ageOf(post)}</time>
      </div>
    </div>
  );
}

/**
 * Clock times are in milliseconds and the age is passed in seconds: a post published 90000 ms ago
 * gives 90. Without a date, the age is 0.
 */
const ageOf = ({ publishedAt }: Pick<Post, "publishedAt">): string =>
  formatAge(publishedAt ? (now() - publishedAt.getTime()) / 1000 : 0);
