/*
 * Puts together a post's title, text, media, tags and closing details. The order depends on the
 * kind of post: a long article shows its media before the text, any other post after it.
 */
import type { Post } from "../../../posts/Post";
import { UrlOpen } from "../../../ui/UrlOpen";
import { splitEmbeddedLink } from "../embeddedLink";
import { ArticleText } from "./ArticleText";
import styles from "./WaterfallDetailContent.module.css";
import { WaterfallDetailMedia } from "./WaterfallDetailMedia";
import { WaterfallDetailMetaInfo } from "./WaterfallDetailMetaInfo";

/** What the post itself says and shows. */
export function WaterfallDetailContent({ item }: { item: Post }) {
  return (
    <article className={styles.content}>
      {item.title && <h1>{item.title}</h1>}
      {item.isLongArticle ? (
        <>
          <WaterfallDetailMedia item={item} />
          <ArticleText text={item.description} />
        </>
      ) : (
        <>
          <Description text={item.description} />
          <WaterfallDetailMedia item={item} />
        </>
      )}
      {item.tags.length > 0 && (
        <p className={styles.tags}>
          {item.tags.map((tag) => (
            <span key={tag}>#{tag}</span>
          ))}
        </p>
      )}
      <WaterfallDetailMetaInfo item={item} />
    </article>
  );
}

/**
 * `description` is the whole props object, so `description.text` is the raw text. The split gives
 * the link its own button, and either half is left out when it is missing.
 */
function Description(description: { text: string }) {
  const { text, link } = splitEmbeddedLink(description.text);
  return (
    <>
      {text && <p className={styles.text}>{text}</p>}
      {link && (
        <button
          type="button"
          className={styles.link}
          onClick={() => UrlOpen.openUrlWithErrorHandling(link.href)}
        >
          {link.title}
        </button>
      )}
    </>
  );
}
