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
import { type Tie, tieTo } from "./tieTo";

const MARKS: Partial<Record<Tie, string>> = { own: "我的", bought: "已拥有" };

interface Props {
  market: FaceMarketController;
  category: Category;
}

/** The faces of one tab. */
export const FaceGrid = observer(({ market, category }: Props) => {
  const { faces, searchQuery } = market;
  const hasSome = market.filteredFaces(faces.items, category).length > 0;
  const nothing = <NoData picture="unfound" text={reasonFor(searchQuery.trim(), category)} />;

  return (
    <div className={styles.place}>
      <PagedView list={faces} empty={<NoData text="还没有人公开人脸" />} end={!hasSome && nothing}>
        {(items) => (
          <div className={`${wares.grid} ${styles.grid}`}>
            {market.filteredFaces(items, category).map((face) => (
              <FaceCard key={face.id} face={face} market={market} />
            ))}
          </div>
        )}
      </PagedView>
    </div>
  );
});

const reasonFor = (query: string, category: Category) =>
  query ? `没有找到与“${query}”相关的人脸` : `还没有${category}人脸`;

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
    price={face.price}
    mark={MARKS[tieTo(face)]}
    onOpen={() => void pages.openOverlay(<FaceOfferSheet market={market} opened={face} />)}
  />
));
