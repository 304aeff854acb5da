/*
 * Puts together the card of one post: author, text, video or pictures, highlighted comment and
 * marks. Taps on the card, its text, its video and its pictures go through `open`, which tracks
 * the click first. The highlighted comment and the comment mark call the list directly and aren't
 * tracked here.
 */
import { useMemo, useRef } from "react";
import { isVideo, type Post } from "../../Post";
import { analysed, useExposure } from "../../card/useExposure";
import { SOURCE } from "../../marks/interactions";
import { openPostPictures } from "../../PostPictures";
import { PostOnShow } from "../../PostOnShow";
import { AnalyticsCirclePostCard } from "../../../services/analytics/PostCardAnalytics";
import type { CircleList } from "../CircleList";
import { ActionBar } from "./ActionBar";
import { AuthorRow } from "../../people/AuthorRow";
import { HotComment } from "./HotComment";
import { CardPictures, type TileAt } from "./CardPictures";
import styles from "./PostCard.module.css";
import { PostText } from "./PostText";
import { VideoSlot } from "./VideoSlot";

interface Props {
  list: CircleList;
  post: Post;
}

export function PostCard({ list, post }: Props) {
  const { place } = list;
  const card = useRef<HTMLElement>(null);
  useExposure(card, post, place, AnalyticsCirclePostCard);
  // Kept until another post object arrives, so its state outlasts redraws. The action bar and the
  // opened pictures share this one object and so agree on likes and favourites.
  const shown = useMemo(() => new PostOnShow(post, { source: SOURCE.circle }), [post]);
  const { highlightedComment: hot } = post;

  // Takes a function rather than a promise, so that the click is tracked before anything opens.
  // The result is dropped, as nothing here waits for it.
  function open(opening: () => unknown) {
    AnalyticsCirclePostCard.trackClick(analysed(post), place);
    void opening();
  }

  const showPictures = (start: number, tileAt: TileAt) =>
    open(() =>
      openPostPictures({
        shown,
        urls: post.imageUrls,
        start,
        tileAt,
        // Goes past `open`, because the tap on the picture was already tracked as a click.
        onComments: (isWriting) => void list.openPost(post, { isWriting }),
      }),
    );

  // A long article shows no pictures here, only its summary. The card and the text open the post
  // without a comments visit, whereas the comment mark passes an empty one. A highlighted comment
  // without an id also passes an empty one, as there is nothing to point to.
  return (
    <article ref={card} className={styles.card} aria-label={post.title || post.author.name}>
      <button
        type="button"
        className={styles.open}
        aria-label={`查看 ${post.title}`.trim()}
        onClick={() => open(() => list.openPost(post))}
      />
      <AuthorRow post={post} />
      <PostText post={post} onOpen={() => open(() => list.openPost(post))} />
      {isVideo(post) && (
        <VideoSlot list={list} post={post} onOpen={() => open(() => list.openVideo(post))} />
      )}
      {!isVideo(post) && !post.isLongArticle && (
        <CardPictures urls={post.imageUrls} onOpen={showPictures} />
      )}
      {hot && (
        <HotComment
          comment={hot}
          onOpen={() => void list.openPost(post, hot.id ? { highlightedId: hot.id } : {})}
        />
      )}
      <ActionBar shown={shown} onComments={() => void list.openPost(post, {})} />
    </article>
  );
}
