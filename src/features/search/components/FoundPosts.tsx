import { observer } from "mobx-react-lite";
import { CircleFeed } from "../../../posts/circle/CircleFeed";
import { FeedList } from "../../../posts/grid/FeedList";
import { WaterfallGrid } from "../../../posts/grid/WaterfallGrid";
import type { ResultTab } from "../searchKinds";
import { PLACE, type SearchResults } from "../SearchResults";
import { NothingFound } from "./NothingFound";
import { TopPeople } from "./TopPeople";

interface Props {
  results: SearchResults;
  tab: ResultTab;
  isOnShow: boolean;
  onAllPeople: () => void;
}

export const FoundPosts = observer(({ results, tab, isOnShow, onAllPeople }: Props) => {
  const list = results.postsOf(tab);
  const people = tab.finds.includes("user") ? results.people : [];
  const look = {
    header: people.length > 0 && <TopPeople people={people} onAll={onAllPeople} />,
    empty: people.length > 0 ? <></> : <NothingFound text={tab.nothing} />,
    endText: "暂时没有更多了～",
  };
  return list instanceof FeedList ? (
    <WaterfallGrid list={list} place={PLACE} {...look} />
  ) : (
    <CircleFeed list={list} label={tab.title} isOnShow={isOnShow} {...look} />
  );
});
