import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { FeedName } from "../../posts/calls/streamCall";
import { SpokenNews } from "../../ui/SpokenNews";
import { SearchBar } from "./components/SearchBar";
import { SearchHistory } from "./components/SearchHistory";
import { SearchResultPages } from "./components/SearchResultPages";
import { type KeptSearch, SearchController } from "./SearchController";
import { SEARCHES } from "./searchKinds";
import styles from "./SearchPage.module.css";

interface Props {
  where: FeedName;
  former: Partial<KeptSearch>;
}

export const SearchPage = observer(({ where, former }: Props) => {
  const page = usePage();
  const search = usePageController(() => new SearchController(SEARCHES[where], former));
  const { kept, results } = search;
  useEffect(() => pages.keep(page, kept), [page, kept]);

  return (
    <main className={styles.page}>
      <SearchBar search={search} />
      <SpokenNews>{results?.outcomeOf(search.kind.tabs[search.tab]!)}</SpokenNews>
      {results ? (
        <SearchResultPages key={results.id} search={search} results={results} />
      ) : (
        <SearchHistory search={search} />
      )}
    </main>
  );
});
