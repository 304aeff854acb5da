/*
 * Shows one of the controller's lists as a grid of cards. The name of the list decides its
 * analytics place, its empty text, the kind of card and what a tap does. Drafts get `DraftCard`,
 * while the other lists share `WorkCard`, which opens the post or, during a selection, toggles it.
 */
import { observer } from "mobx-react-lite";
import { useCallback } from "react";
import { WaterfallCard } from "../../../posts/card/WaterfallCard";
import { GridCards } from "../../../posts/grid/GridCards";
import type { Screen } from "../../../posts/grid/useScreen";
import { openPost } from "../../../posts/openPost";
import type { Post } from "../../../posts/Post";
import type { CardPlace } from "../../../services/analytics/PostCardAnalytics";
import { NoData } from "../../../ui/NoData";
import { DraftCard } from "./DraftCard";
import type { ListName, MyController } from "./MyController";
import styles from "./MyList.module.css";

/**
 * The three stages on the server share the place "my_works", so analytics doesn't tell them apart
 * by it.
 */
const LOOKS: Record<ListName, { place: CardPlace; emptyText: string }> = {
  published: { place: { position: "my_works" }, emptyText: "还没有发布作品" },
  waiting: { place: { position: "my_works" }, emptyText: "没有待审核的作品" },
  refused: { place: { position: "my_works" }, emptyText: "没有审核失败的作品" },
  drafts: { place: { position: "my_drafts" }, emptyText: "暂无草稿" },
  liked: { place: { position: "my_likes" }, emptyText: "还没有点赞任何内容" },
  favorites: { place: { position: "my_favorites" }, emptyText: "还没有收藏任何内容" },
  history: { place: { position: "my_history" }, emptyText: "还没有浏览任何内容" },
};

interface Props {
  my: MyController;
  name: ListName;
  screen: Screen;
}

export const MyList = observer(({ my, name, screen }: Props) => {
  const { place, emptyText } = LOOKS[name];
  // These lists fill up by browsing, so their empty text adds a hint to look around on the
  // discovery page.
  const isOthers = name === "liked" || name === "favorites" || name === "history";

  // Keeps the same function between renders until the controller or the list changes, so the grid
  // isn't handed a new one each time.
  const card = useCallback(
    (post: Post) => {
      // The post made from a draft holds little more than a title and a type, so this card gets
      // the id instead.
      if (name === "drafts") return <DraftCard my={my} id={post.id} />;
      return <WorkCard my={my} name={name} post={post} />;
    },
    [my, name],
  );

  return (
    <GridCards
      list={my.lists[name]}
      place={place}
      screen={screen}
      card={card}
      empty={<NoData text={emptyText}>{isOthers && "去发现页面逛逛吧"}</NoData>}
    />
  );
});

interface WorkProps {
  my: MyController;
  name: Exclude<ListName, "drafts">;
  post: Post;
}

/**
 * An observer of its own, so that a change of the selection or highlight can redraw cards without
 * a new `card` function.
 */
const WorkCard = observer(({ my, name, post }: WorkProps) => {
  const { place } = LOOKS[name];
  const { selection } = my;
  // One's own works can be selected but not liked here. For the others `isSelected` stays
  // `undefined`, which differs from `false`, a selectable card not chosen yet.
  const isOwn = name === "published" || name === "waiting" || name === "refused";

  function open() {
    if (selection.isOn) return void selection.toggle(post);
    // Hands over the list itself, not a copy of its posts, so the opened page can go on from this
    // post.
    const sequel = { kind: "list", list: my.lists[name] } as const;
    const isKnown = name === "liked" || name === "favorites";
    void openPost({ post, place, sequel, isKnown, isFromAuthor: name === "published" });
  }

  return (
    <div className={styles.card} data-pointed-out={post.id === my.pointedOutId}>
      <WaterfallCard
        item={post}
        place={place}
        onOpen={open}
        showViewCount={name === "published"}
        canLike={!isOwn}
        isSelected={selection.isOn && isOwn ? selection.has(post) : undefined}
      />
    </div>
  );
});
