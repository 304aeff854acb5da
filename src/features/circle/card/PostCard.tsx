/*
 * Draws a whole post card and decides what a tap on each part does. Opening the post, its video or
 * its pictures goes through open, which counts a click first; the ways to the comments call the
 * circle directly and are not counted as card clicks. PostOnShow is shared by the action bar and
 * the picture viewer, so both work on the same object.
 */
import { useMemo, useRef } from "react";
import { isVideo, type Post } from "../../../posts/Post";
import { analysed, useExposure } from "../../../posts/card/useExposure";
import { SOURCE } from "../../../posts/interactions";
import { openPostPictures } from "../../../posts/PostPictures";
import { PostOnShow } from "../../../posts/PostOnShow";
import {
  AnalyticsCirclePostCard,
  type CardPlace,
} from "../../../services/analytics/PostCardAnalytics";
import type { CircleController } from "../CircleController";
import { ActionBar } from "./ActionBar";
import { AuthorRow } from "./AuthorRow";
import { HotComment } from "./HotComment";
import { PictureGrid, type TileAt } from "./PictureGrid";
import styles from "./PostCard.module.css";
import { PostText } from "./PostText";
import { VideoSlot } from "./VideoSlot";

interface Props {
  circle: CircleController;
  post: Post;
  place: CardPlace;
}

/** A post in the circle. A tap on anything that has no deed of its own opens it. */
export function PostCard({ circle, post, place }: Props) {
  const card = useRef<HTMLElement>(null);
  useExposure(card, post, place, AnalyticsCirclePostCard);
  // Made anew only when the post object changes, so other renders keep the same PostOnShow.
  const shown = useMemo(() => new PostOnShow(post, { source: SOURCE.circle }), [post]);
  const { highlightedComment: hot } = post;

  // Counts the click, then runs the opening without waiting for its result. Pass the opening as a
  // function: a call made beforehand would open before the count.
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
        // Bypasses open, as the tap that led to the pictures has been counted already.
        onComments: (isWriting) => void circle.openPost(post, { isWriting }),
      }),
    );

  // The opening button is an empty sibling of the other parts, because they contain buttons and
  // buttons can't be nested. Without a title its label trims to 查看, and the card is named after
  // the author. A video gets a VideoSlot, a long article neither video nor pictures, and other
  // posts the grid. A hot comment with an id passes it on as highlightedId.
  return (
    <article ref={card} className={styles.card} aria-label={post.title || post.author.name}>
      <button
        type="button"
        className={styles.open}
        aria-label={`查看 ${post.title}`.trim()}
        onClick={() => open(() => circle.openPost(post))}
      />
      <AuthorRow post={post} />
      <PostText post={post} onOpen={() => open(() => circle.openPost(post))} />
      {isVideo(post) && (
        <VideoSlot
          post={post}
          player={circle.player}
          onOpen={() => open(() => circle.openVideo(post))}
        />
      )}
      {!isVideo(post) && !post.isLongArticle && (
        <PictureGrid urls={post.imageUrls} onOpen={showPictures} />
      )}
      {hot && (
        <HotComment
          comment={hot}
          onOpen={() => void circle.openPost(post, hot.id ? { highlightedId: hot.id } : {})}
        />
      )}
      <ActionBar shown={shown} onComments={() => void circle.openPost(post, {})} />
    </article>
  );
}
