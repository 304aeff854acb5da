/*
 * Draws the faces of one category as cards. PagedView hands over the loaded items, Matching
 * narrows them by category, search and filters, and each card opens the FaceOfferSheet of its
 * face. Narrowing happens while rendering, so typing or switching a filter needs no request.
 */
import { observer } from "mobx-react-lite";
import type { FaceModel } from "../../../api/FaceModel";
import { pages } from "../../../kernel/PageStack";
import { WareCard } from "../../../services/market/WareCard";
import wares from "../../../services/market/WareCard.module.css";
import { Icon } from "../../../ui/Icon";
import { NoData } from "../../../ui/NoData";
import { PagedView } from "../../../ui/PagedView";
import styles from "./FaceGrid.module.css";
import type { FaceMarketController } from "./FaceMarketController";
import { FaceOfferSheet } from "./FaceOfferSheet";
import type { Category } from "./filterFaces";
import { type Tie, tieTo } from "../../../services/market/tieTo";

/**
 * A face that is neither one's own, bought nor in the cart carries no mark. The Record type makes
 * a new Tie without a text here a type error.
 */
const MARKS: Record<Tie, string> = { own: "我的", bought: "已拥有", inCart: "已加购", new: "" };

interface Props {
  market: FaceMarketController;
  category: Category;
}

export const FaceGrid = observer(({ market, category }: Props) => (
  <div className={styles.place}>
    <PagedView
      list={market.faces}
      empty={<NoData text="还没有人公开人脸" />}
      end={false}
      below={<div className={styles.room} />}
    >
      {(items) => <Matching items={items} market={market} category={category} />}
    </PagedView>
  </div>
));

/**
 * An observer of its own, because the search and the filters are read here: a change to them
 * redraws this part without FaceGrid.
 */
const Matching = observer(
  ({ items, market, category }: Props & { items: readonly FaceModel[] }) => {
    const faces = market.filteredFaces(items, category);
    // Only for faces that exist but do not match. With no items at all this is passed by, as the
    // list then has its own words in FaceGrid.
    if (items.length > 0 && faces.length === 0)
      return <NoData picture="unfound" text={reasonFor(market.searchQuery.trim(), category)} />;
    return (
      <div className={`${wares.grid} ${styles.grid}`}>
        {faces.map((face) => (
          <FaceCard key={face.id} face={face} market={market} />
        ))}
      </div>
    );
  },
);

/**
 * The query comes before the category when both narrow the list. The caller trims it, so a search
 * of blanks counts as none and the category is named.
 */
const reasonFor = (query: string, category: Category) =>
  query ? `没有找到与“${query}”相关的人脸` : `还没有${category}人脸`;

/**
 * A private face shows no price, and its mark says that only its owner sees it, whatever its tie.
 * The note falls back from the profession to the tags and then to a blank.
 */
const FaceCard = observer(({ face, market }: { face: FaceModel; market: FaceMarketController }) => (
  <WareCard
    picture={face.imageUrls[0]}
    emptyPicture={
      <span className={styles.blank}>
        <Icon name="person" size={56} />
      </span>
    }
    title={face.name}
    note={face.profession || face.tags.join(" · ") || " "}
    price={face.isPublic ? face.price : undefined}
    mark={face.isPublic ? MARKS[tieTo(face, "face")] : "仅自己可见"}
    onOpen={() => void pages.openOverlay(<FaceOfferSheet market={market} opened={face} />)}
  />
));
