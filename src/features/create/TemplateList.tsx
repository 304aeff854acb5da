/*
 * Draws a feed of templates as a waterfall grid of cards with an optional header, and keeps the
 * feed current while mounted. The grid gets two functions for a post: one draws the card, the
 * other gives the face with its fallback texts. The card builds its face with that same function,
 * so the grid and the card agree on what is shown. Opening a card or making the same work uses the
 * post itself, not the altered face.
 */
import { type ReactNode, useEffect } from "react";
import { createSame } from "../../generation/createSame";
import { CustomAvatar } from "../../media/CustomAvatar";
import { PlainImage } from "../../media/PlainImage";
import type { CardFace } from "../../posts/card/CardFace";
import { CardView } from "../../posts/card/CardView";
import { coverSize, FACE_SIZE } from "../../posts/card/shownSizes";
import type { FeedList } from "../../posts/grid/FeedList";
import { WaterfallGrid } from "../../posts/grid/WaterfallGrid";
import { keepCurrent } from "../../posts/keepCurrent";
import { coverOf, type Post } from "../../posts/Post";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import { NoData } from "../../ui/NoData";
import { openTemplate } from "./openTemplate";
import styles from "./TemplateList.module.css";

/**
 * Shared by the grid and by the opening of a card, so both name the same place.
 */
const PLACE: CardPlace = { position: "create" };

interface Props {
  list: FeedList;
  header?: ReactNode;
}

export function TemplateList({ list, header }: Props) {
  // The value keepCurrent returns becomes the effect's cleanup, so a different list ends the old
  // watch before the new one begins.
  useEffect(() => keepCurrent(() => [list]), [list]);
  return (
    <WaterfallGrid
      list={list}
      place={PLACE}
      header={header}
      card={drawTemplate}
      face={templateFace}
      empty={<NoData text="暂无模板内容" />}
    />
  );
}

/**
 * Stands outside the component so that the grid gets the same function on each render.
 */
const drawTemplate = (post: Post) => <TemplateCard post={post} />;

/**
 * A changed copy for display; the post isn't touched. The fallbacks use "||", so an empty title or
 * name is replaced as well as a missing one. The spread must come first, or it would overwrite the
 * replaced fields.
 */
const templateFace = (post: Post): CardFace => ({
  ...post,
  title: post.title || "拍同款模板",
  author: { ...post.author, name: post.author.name || "用户名" },
  isMadeByAi: false,
});

/**
 * Pictures fall back in steps: a cover without a usable image becomes a bare span, and an avatar
 * becomes one drawn from the author's name. The slot for counts holds the button that starts a
 * similar work.
 */
function TemplateCard({ post }: { post: Post }) {
  const face = templateFace(post);
  const { author } = face;
  return (
    <CardView
      item={face}
      onOpen={() => openTemplate({ post, place: PLACE })}
      cover={<PlainImage url={coverOf(post)} shown={coverSize()} fallback={<span />} />}
      avatar={
        <PlainImage
          url={author.avatarUrl}
          shown={FACE_SIZE}
          fallback={<CustomAvatar url="" name={author.name} size={20} />}
        />
      }
      counts={
        <button type="button" className={styles.same} onClick={() => void createSame(post)}>
          做同款
        </button>
      }
    />
  );
}
