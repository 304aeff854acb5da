import type { ReactNode } from "react";
import { readArticle } from "../../posts/article";
import type { Post } from "../../posts/Post";
import { UsernameDisplay } from "../../ui/format/UsernameDisplay";
import { ageOf } from "./ageOf";
import styles from "./PostWords.module.css";

/** What a shared post says, and who says it. Nothing in it may have hooks, as in `ShareView`. */
export function PostWords({ post, avatar }: { post: Post; avatar: ReactNode }) {
  const { title, description, isLongArticle, aiPromptSummary, author } = post;
  const text = isLongArticle ? readArticle(description).text : description;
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
