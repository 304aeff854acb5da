/*
 * Shows the lists of followed people, fans and recommendations as tabs that can be tapped or
 * swiped, under a shared search field. The controller holds the chosen tab and each list's
 * keyword, so the tabs, the field and the pager all follow from it. A return to this page calls
 * `show` again to catch up.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { usePage, usePageController, useReturn } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { BackButton } from "../../../ui/BackButton";
import { SearchField } from "../../../ui/SearchField";
import { SwipePager } from "../../../ui/SwipePager";
import { Tabs } from "../../../ui/Tabs";
import { FollowListController } from "./FollowListController";
import styles from "./FollowListPage.module.css";
import { PeopleTab } from "./PeopleTab";

/**
 * In the order of `FOLLOW_TABS`, since a title's position is passed on as the tab.
 */
const TITLES = ["关注", "粉丝", "推荐"];

export const FollowListPage = observer(({ initialTab }: { initialTab: number }) => {
  const controller = usePageController(() => new FollowListController(initialTab));
  const { tab, list } = controller;
  const page = usePage();
  useReturn(() => void controller.show());
  // Stores the current tab under the prop's own name, so that `initialTab` follows the user's
  // choice.
  useEffect(() => pages.keep(page, { initialTab: tab }), [page, tab]);

  return (
    <main className={styles.page}>
      <h1 className={styles.spoken}>关注与粉丝</h1>
      <header className={styles.bar}>
        <BackButton />
        <Tabs
          label="关注与粉丝"
          titles={TITLES}
          index={tab}
          onSelect={(index) => index !== tab && controller.select(index)}
        />
      </header>
      <div className={styles.search}>
        <SearchField
          label="搜索用户备注或名字"
          waitsForWords
          value={list.keyword}
          onChange={(text) => list.search(text)}
        />
      </div>
      <div className={styles.lists} onPointerDown={closeKeyboard}>
        <SwipePager
          index={tab}
          onIndexChange={(index) => controller.select(index)}
          pages={TITLES.map((title, index) => ({
            key: title,
            build: () => <PeopleTab controller={controller} tab={index} />,
          }))}
        />
      </div>
    </main>
  );
});

/**
 * A touch on the lists takes the focus from the search field, which puts away the on-screen
 * keyboard.
 */
function closeKeyboard() {
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
}
