/*
 * Shows the script market as tabs over a swipeable row of pages, one per genre. Tabs and pager
 * share one index derived from the controller's selectedGenre, and both change it through select,
 * so they can't drift apart. Showing a page starts the load of its list. Opening a script goes
 * back to the controller, which also removes the script from the lists if it was withdrawn.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import type { ScriptMarketItem } from "../../api/scriptMarket";
import { usePageController, useReturn } from "../../kernel/PageContext";
import type { PagedList } from "../../kernel/PagedList";
import { CartButton } from "../../services/market/CartButton";
import { WareCard } from "../../services/market/WareCard";
import { NoData } from "../../ui/NoData";
import { PagedView } from "../../ui/PagedView";
import { SwipePager } from "../../ui/SwipePager";
import { Tabs } from "../../ui/Tabs";
import { TitleBar } from "../../ui/TitleBar";
import { DrawnCover } from "../../scripts/DrawnCover";
import { FeaturedScripts } from "./FeaturedScripts";
import { MarketController } from "./MarketController";
import styles from "./MarketPage.module.css";
import { type Tie, tieTo } from "../../services/market/tieTo";

export const MarketPage = observer(() => {
  const market = usePageController(() => new MarketController());
  // Something may have changed on the page that was on top, so the lists shown so far catch up.
  useReturn(() => market.catchUp());
  const index = market.genres.indexOf(market.selectedGenre);

  return (
    <main className={styles.page}>
      <TitleBar title="剧本市场">
        <CartButton />
      </TitleBar>
      <Tabs
        label="题材"
        titles={market.genres}
        index={index}
        onSelect={(tab) => market.select(tab)}
        className={styles.tabs}
      />
      <SwipePager
        index={index}
        onIndexChange={(tab) => market.select(tab)}
        pages={market.lists.map(({ genre, scripts }) => ({
          key: genre,
          // The list is loaded by Scripts when it mounts, so building a page is what triggers its
          // first load.
          build: () => (
            <Scripts
              list={scripts}
              hasFeatured={genre === "全部"}
              onOpen={(script) => void market.open(script)}
            />
          ),
        }))}
      />
    </main>
  );
});

interface Props {
  list: PagedList<ScriptMarketItem>;
  hasFeatured: boolean;
  onOpen: (script: ScriptMarketItem) => void;
}

/**
 * The featured scripts are not taken out of the grid: the first five of 全部 appear in both.
 */
function Scripts({ list, hasFeatured, onOpen }: Props) {
  // `void` makes the effect return undefined. React would take a returned value for a cleanup
  // function.
  useEffect(() => void list.refresh(), [list]);
  return (
    <PagedView list={list} empty={<NoData text="这个题材还没有剧本，去别处看看吧" />}>
      {(scripts) => (
        <>
          {hasFeatured && <FeaturedScripts scripts={scripts} onOpen={onOpen} />}
          <div className={styles.grid}>
            {scripts.map((script) => (
              <ScriptCard key={script.id} script={script} onOpen={() => onOpen(script)} />
            ))}
          </div>
        </>
      )}
    </PagedView>
  );
}

/**
 * Record<Tie, string> forces an entry for each tie, so a new tie doesn't compile without its mark.
 */
const MARKS: Record<Tie, string> = { own: "我的剧本", bought: "已拥有", inCart: "已加购", new: "" };

/**
 * An observer of its own, so that a change of one script's tie redraws its card and not the whole
 * grid. The note leaves out an empty genre: 12 episodes then read 共12集, without the dot.
 */
const ScriptCard = observer(
  ({ script, onOpen }: { script: ScriptMarketItem; onOpen: () => void }) => (
    <WareCard
      picture={script.coverImage}
      emptyPicture={<DrawnCover {...script} />}
      title={script.title}
      note={[script.genre, `共${script.episodeCount}集`].filter(Boolean).join(" · ")}
      price={script.price}
      mark={MARKS[tieTo(script, "script")]}
      onOpen={onOpen}
    />
  ),
);
