import { observer } from "mobx-react-lite";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { SwipePager } from "../../../ui/SwipePager";
import { Tabs } from "../../../ui/Tabs";
import type { SearchController } from "../SearchController";
import { PEOPLE } from "../searchKinds";
import type { SearchResults } from "../SearchResults";
import { FoundPeople } from "./FoundPeople";
import { FoundPosts } from "./FoundPosts";
import styles from "./SearchResultPages.module.css";

interface Props {
  search: SearchController;
  results: SearchResults;
}

export const SearchResultPages = observer(({ search, results }: Props) => {
  const { tabs } = search.kind;
  const isOnShow = pages.topPage === usePage();

  return (
    <>
      <Tabs
        label="搜索结果"
        titles={tabs.map(({ title }) => title)}
        index={search.tab}
        onSelect={search.selectTab}
        className={styles.tabs}
      />
      <SwipePager
        index={search.tab}
        onIndexChange={search.selectTab}
        pages={tabs.map((tab, index) => ({
          key: tab.title,
          build: () =>
            tab === PEOPLE ? (
              <FoundPeople results={results} kind={search.kind} />
            ) : (
              <FoundPosts
                results={results}
                tab={tab}
                isOnShow={isOnShow && index === search.tab}
                onAllPeople={() => search.selectTab(tabs.indexOf(PEOPLE))}
              />
            ),
        }))}
      />
    </>
  );
});
