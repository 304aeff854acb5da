/*
 * Draws the body of a post: title, then either a long article or a description followed by video
 * or pictures, then tags and notes. A plain visit shows its pictures in a carousel and adds a use
 * count, while other visits get a grid.
 */
import { observer } from "mobx-react-lite";
import { coverOf, isVideo, picturesOf, type Post } from "../../../posts/Post";
import { UrlOpen } from "../../../ui/UrlOpen";
import { splitEmbeddedLink } from "../embeddedLink";
import { type OnPost, usePictures } from "../usePictures";
import { ArticleText } from "./ArticleText";
import { PictureCarousel } from "./PictureCarousel";
import { PictureGrid } from "./PictureGrid";
import styles from "./PostContent.module.css";
import { PostVideo } from "./PostVideo";
import { WholePicture } from "./WholePicture";

export const PostContent = observer((onPost: OnPost) => {
  const { post, visit } = onPost.page;
  const { title, description, isLongArticle, isMadeByAi, tags, viewCount } = post;
  return (
    <article className={styles.content}>
      {title.trim() && <h1>{title}</h1>}
      {isLongArticle ? (
        <ArticleText text={description} {...onPost} />
      ) : (
        <>
          <Description text={description} />
          {isVideo(post) ? <PostVideo visit={visit} /> : <Pictures {...onPost} />}
        </>
      )}
      {tags.length > 0 && (
        <p className={styles.tags}>
          {tags.map((tag) => (
            <span key={tag}>#{tag}</span>
          ))}
        </p>
      )}
      {visit.isPlain && <p className={styles.meta}>{formatViewCount(viewCount)}次使用</p>}
      {isMadeByAi && <p className={styles.meta}>作者声明：内容由AI生成</p>}
    </article>
  );
});

const Pictures = observer((onPost: OnPost) => {
  const { post, visit } = onPost.page;
  // Only the branch for visits that are not plain can yield an empty list, as `templatePictures`
  // falls back to the cover.
  const urls = visit.isPlain ? templatePictures(post) : post.imageUrls;
  if (urls.length === 0) return null;
  if (urls.length === 1) return <OnlyPicture url={urls[0]!} {...onPost} />;
  const Several = visit.isPlain ? PictureCarousel : PictureGrid;
  return <Several urls={urls} {...onPost} />;
});

/**
 * Kept as a component because `usePictures` is a hook and could not be called after the early
 * returns in `Pictures`.
 */
function OnlyPicture({ url, ...onPost }: OnPost & { url: string }) {
  const { box, open } = usePictures(onPost, [url]);
  return <WholePicture ref={box} url={url} onOpen={() => open(0)} />;
}

function templatePictures(post: Post): readonly string[] {
  const urls = picturesOf(post);
  return urls.length > 0 ? urls : [coverOf(post)];
}

/**
 * 999 stays "999", 1500 becomes "1.5千" and 12345 becomes "1.2万".
 */
function formatViewCount(count: number): string {
  if (count < 1000) return String(count);
  return count < 10_000 ? `${(count / 1000).toFixed(1)}千` : `${(count / 10_000).toFixed(1)}万`;
}

/**
 * The parameter is the whole props object. A link is taken out of the text first, so a description
 * with nothing else shows just the button.
 */
function Description(description: { text: string }) {
  const { text, link } = splitEmbeddedLink(description.text);
  return (
    <>
      {text.trim() && <p className={styles.text}>{text}</p>}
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
