/*
 * Shows one tab's works as a tall field of tiles grouped under day headings. PagedView supplies
 * the loaded items, layOutDays turns them into positioned tiles, and a TilePool decides from the
 * scroll position which slots are drawn. The scroller ref is shared: PagedView is given it, and
 * Days measures it and follows its scrolling. An empty list offers a button that leads to a
 * creation form.
 */
import { observer } from "mobx-react-lite";
import { type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import type { UserAsset } from "../../api/assets";
import { session } from "../../api/Session";
import { formPages } from "../../generation/formPages";
import type { PagedList } from "../../kernel/PagedList";
import { PicturesWait } from "../../media/PicturesWait";
import { type Slot, TilePool } from "../../posts/grid/TilePool";
import { useScreen } from "../../posts/grid/useScreen";
import { useTextScale } from "../../posts/grid/useTextScale";
import { GradientButton } from "../../ui/GradientButton";
import { LoginFirst } from "../../ui/LoginFirst";
import { NoData } from "../../ui/NoData";
import { PagedView } from "../../ui/PagedView";
import styles from "./AssetList.module.css";
import type { AssetsController } from "./AssetsController";
import { AssetTileView } from "./AssetTileView";
import { CreatedSoulDrawer } from "./CreatedSoulDrawer";
import { type AssetTile, layOutDays } from "./layOutDays";

const HEADING_HEIGHT = 38;

interface Props {
  assets: AssetsController;
  list: PagedList<UserAsset>;
}

export const AssetList = observer(({ assets, list }: Props) => {
  const scroller = useRef<HTMLDivElement>(null);
  if (!session.isAuthenticated) return <LoginFirst text="登录后查看资产" />;
  return (
    <PagedView
      list={list}
      scroller={scroller}
      reach="1600px"
      empty={<NoAssets />}
      endText="没有更多数据了～"
    >
      {(items) => <Days assets={assets} items={items} scroller={scroller} />}
    </PagedView>
  );
});

interface DaysProps {
  assets: AssetsController;
  items: readonly UserAsset[];
  scroller: RefObject<HTMLElement | null>;
}

const Days = observer(({ assets, items, scroller }: DaysProps) => {
  const { width, height } = useScreen(scroller);
  // The heading's height follows the text scale, so that enlarged text still fits: at a scale of
  // 1.5 it is 38 × 1.5 = 57.
  const headingHeight = HEADING_HEIGHT * useTextScale();
  // The memo is needed for more than speed. The layout effect below depends on `days`, so a new
  // object on each render would arrange the pool again each time.
  const days = useMemo(
    () => layOutDays(items, width, headingHeight),
    [items, width, headingHeight],
  );
  // Kept in state so that one pool lasts as long as the component; the setter isn't needed.
  const [pool] = useState(() => new TilePool<AssetTile>());

  // Runs before the browser paints, so the slots are arranged before a new layout is seen. The
  // cleanup stops the pool before each new arrangement as well as on unmounting.
  useLayoutEffect(() => {
    // On the first render the ref isn't set yet, and the list is at its top.
    pool.arrange(days.tiles, scroller.current?.scrollTop ?? 0, height);
    return () => pool.stop();
  }, [pool, days, height, scroller]);

  useEffect(() => {
    // Unlike the layout effect above, this one runs after the refs of the whole tree are attached,
    // hence the `!`.
    const element = scroller.current!;
    const follow = () => pool.moveTo(element.scrollTop);
    element.addEventListener("scroll", follow, { passive: true });
    return () => element.removeEventListener("scroll", follow);
  }, [pool, scroller]);

  // The field is as high as the whole layout, so the scrollbar is right even where no slot is
  // drawn.
  return (
    <div className={styles.field} style={{ height: days.height }}>
      {pool.slots.map((slot) => (
        <SlotView key={slot.id} slot={slot} assets={assets} />
      ))}
    </div>
  );
});

const SlotView = observer(
  ({ slot, assets }: { slot: Slot<AssetTile>; assets: AssetsController }) => {
    // A tile without an item is a heading, and its id is the text to show.
    const { id, item, left, top, width, height } = slot.tile;
    return (
      <div className={styles.tile} style={{ left, top, width, height }}>
        <PicturesWait value={!slot.loadsPictures}>
          {item ? <AssetTileView asset={item} assets={assets} /> : <h2>{id}</h2>}
        </PicturesWait>
      </div>
    );
  },
);

const NoAssets = () => (
  <NoData text="还没有生成任何资产">
    <small className={styles.hint}>快去创作页面生成你的第一个作品吧</small>
    <GradientButton onClick={() => void create()}>去创作</GradientButton>
  </NoData>
);

/**
 * The drawer resolves to the kind of work chosen. Without one no form opens.
 */
async function create(): Promise<void> {
  const kind = await CreatedSoulDrawer.show();
  if (kind) void formPages[kind].open({});
}
