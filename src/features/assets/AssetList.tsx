import { observer } from "mobx-react-lite";
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from "react";
import type { UserAsset } from "../../api/assets";
import { session } from "../../api/Session";
import type { PagedList } from "../../kernel/PagedList";
import { pages } from "../../kernel/PageStack";
import { type Slot, TilePool } from "../../posts/grid/TilePool";
import { useScreen } from "../../posts/grid/useScreen";
import { useTextScale } from "../../posts/grid/useTextScale";
import { ActionSheet } from "../../ui/ActionSheet";
import { Approach } from "../../ui/Approach";
import { GradientButton } from "../../ui/GradientButton";
import { ListEnd } from "../../ui/ListEnd";
import { LoadFailed, NoData } from "../../ui/NoData";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { Spinner } from "../../ui/Spinner";
import { useStill } from "../../ui/useStill";
import styles from "./AssetList.module.css";
import type { AssetsController } from "./AssetsController";
import { AssetTileView } from "./AssetTileView";
import { type AssetTile, layOutDays } from "./layOutDays";

const HEADING_HEIGHT = 38;

interface Props {
  assets: AssetsController;
  list: PagedList<UserAsset>;
}

/** Works by the day. Only those near the screen are drawn, however many there are. */
export const AssetList = observer(({ assets, list }: Props) => {
  const scroller = useRef<HTMLDivElement>(null);
  const [pull] = useState(() => new PullToRefresh(() => list.refresh()));
  const items = useStill(list.items, pull.isRunning);

  return (
    <div ref={scroller} className={styles.scroller}>
      <PullSpace pull={pull} scroller={scroller}>
        {items.length > 0 ? (
          <>
            <Days assets={assets} items={items} scroller={scroller} />
            {list.canLoadMore && (
              <Approach key={items.length} reach="1600px" onSeen={() => void list.loadMore()} />
            )}
            <ListEnd posts={list} endText="没有更多数据了～" />
          </>
        ) : (
          <Nothing list={list} />
        )}
      </PullSpace>
    </div>
  );
});

interface DaysProps {
  assets: AssetsController;
  items: readonly UserAsset[];
  scroller: React.RefObject<HTMLElement | null>;
}

const Days = observer(({ assets, items, scroller }: DaysProps) => {
  const { width, height } = useScreen(scroller);
  const headingHeight = HEADING_HEIGHT * useTextScale();
  const days = useMemo(
    () => layOutDays(items, width, headingHeight),
    [items, width, headingHeight],
  );
  const [pool] = useState(() => new TilePool<AssetTile>());

  useLayoutEffect(() => {
    // Made together with this view, the scroller isn't known yet, and at its top.
    pool.arrange(days.tiles, scroller.current?.scrollTop ?? 0, height);
    return () => pool.stop();
  }, [pool, days, height, scroller]);

  useEffect(() => {
    const element = scroller.current!;
    const follow = () => pool.moveTo(element.scrollTop);
    element.addEventListener("scroll", follow, { passive: true });
    return () => element.removeEventListener("scroll", follow);
  }, [pool, scroller]);

  return (
    <div className={styles.field} style={{ height: days.height }}>
      {pool.slots.map((slot) => (
        <SlotView key={slot.id} slot={slot} assets={assets} />
      ))}
    </div>
  );
});

const SlotView = observer(
  ({ slot: { tile }, assets }: { slot: Slot<AssetTile>; assets: AssetsController }) => {
    const { id, item, left, top, width, height } = tile;
    return (
      <div className={styles.tile} style={{ left, top, width, height }}>
        {item ? <AssetTileView asset={item} assets={assets} /> : <h2>{id}</h2>}
      </div>
    );
  },
);

const Nothing = observer(({ list }: Pick<Props, "list">) => {
  if (!session.isAuthenticated)
    return (
      <NoData text="登录后查看资产">
        <GradientButton onClick={() => void session.login()}>登录</GradientButton>
      </NoData>
    );
  if (list.hasFailed) return <LoadFailed onRetry={() => void list.retry()} />;
  if (list.isEmpty)
    return (
      <NoData text="还没有生成任何资产">
        <small className={styles.hint}>快去创作页面生成你的第一个作品吧</small>
        <GradientButton onClick={() => void create()}>去创作</GradientButton>
      </NoData>
    );
  return (
    <p className={styles.waiting}>
      <Spinner size={24} />
    </p>
  );
});

async function create(): Promise<void> {
  const location = await ActionSheet.show([
    { label: "生成图片", value: "/create/image-gen" },
    { label: "生成视频", value: "/create/video-gen" },
  ]);
  if (location) void pages.open(location);
}
