/*
 * Lets a person pick works from a grid and hands them to whoever opened the page.
 * AssetPickerController holds the paged list and the chosen works; a tap on a tile goes to its
 * toggle, and the observers redraw the badges and the button. Confirming removes the page from the
 * stack with the chosen works as its result.
 */
import { observer } from "mobx-react-lite";
import type { UserAsset } from "../../api/assets";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CachedImage } from "../../media/CachedImage";
import type { AssetsVisit } from "../../posts/pickAssets";
import { Approach } from "../../ui/Approach";
import { CircleSelectionBadge } from "../../ui/CircleSelectionBadge";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { ListEnd } from "../../ui/ListEnd";
import { LoadFailed, NoData } from "../../ui/NoData";
import { Spinner } from "../../ui/Spinner";
import { TitleBar } from "../../ui/TitleBar";
import { AssetPickerController } from "./AssetPickerController";
import styles from "./AssetPickerPage.module.css";

/** Closes with the chosen works, or with nothing when the person goes back. */
export const AssetPickerPage = observer((visit: AssetsVisit) => {
  // This handle tells the stack which page to close when the choice is confirmed.
  const page = usePage();
  const picker = usePageController(() => new AssetPickerController(visit));
  const { chosen } = picker;

  // The button is disabled while nothing is chosen, so confirming can't hand back an empty list.
  // With 2 works chosen out of at most 5 it reads “确定（2/5）”.
  return (
    <main className={styles.page}>
      <TitleBar title="我的资产" />
      <div className={styles.scroller}>
        <Works picker={picker} />
      </div>
      <footer className={styles.footer}>
        <GradientButton disabled={chosen.length === 0} onClick={() => pages.remove(page, chosen)}>
          {chosen.length > 0 ? `确定（${chosen.length}/${visit.maxSelection}）` : "确定"}
        </GradientButton>
      </footer>
    </main>
  );
});

const Works = observer(({ picker }: { picker: AssetPickerController }) => {
  const { assets, chosen } = picker;
  // Failure, emptiness and waiting take up the whole area only while there are no items. Once some
  // are loaded, a later page that fails leaves the grid in place. The spinner is what remains when
  // the list has neither failed nor turned out to be empty, which includes the time before loading
  // starts.
  if (assets.items.length === 0) {
    if (assets.hasFailed) return <LoadFailed onRetry={() => void assets.retry()} />;
    if (assets.isEmpty) return <NoData text="还没有生成过作品" />;
    return (
      <p className={styles.waiting}>
        <Spinner size={24} />
      </p>
    );
  }
  // The key on Approach is the number of items. When a page brings that from, say, 20 to 40, React
  // mounts a fresh one that watches again from the new end of the grid.
  return (
    <>
      <div className={styles.grid}>
        {assets.items.map((asset) => (
          <Work
            key={asset.id}
            asset={asset}
            isChosen={chosen.includes(asset)}
            onTap={() => picker.toggle(asset)}
          />
        ))}
      </div>
      {assets.canLoadMore && (
        <Approach key={assets.items.length} reach="600px" onSeen={() => void assets.loadMore()} />
      )}
      <ListEnd posts={assets} />
    </>
  );
});

interface WorkProps {
  asset: UserAsset;
  isChosen: boolean;
  onTap: () => void;
}

/**
 * The label for screen readers is the title, else the prompt, else the kind of work; empty strings
 * are passed over too. The tile shows a still image even for a video, so the play icon is what
 * tells them apart.
 */
function Work({ asset, isChosen, onTap }: WorkProps) {
  const isVideo = asset.assetType === "video";
  return (
    <button
      type="button"
      className={styles.work}
      aria-label={asset.title || asset.generationParams?.prompt || (isVideo ? "视频" : "图片")}
      aria-pressed={isChosen}
      onClick={onTap}
    >
      <CachedImage url={asset.displayUrl} />
      {isVideo && (
        <span className={styles.video}>
          <Icon name="play" size={16} />
        </span>
      )}
      <span className={styles.badge}>
        <CircleSelectionBadge selected={isChosen} />
      </span>
    </button>
  );
}
