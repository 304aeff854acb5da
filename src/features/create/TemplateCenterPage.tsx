/*
 * Shows templates in three tabs, each backed by a feed of its own with a different content filter.
 * One index drives both the tab bar and the swipe pager, so a tap and a swipe stay in step.
 * Without a login the pager gives way to a prompt, while the feeds stay in the page's state.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { session } from "../../api/Session";
import { LoginFirst } from "../../ui/LoginFirst";
import { SwipePager } from "../../ui/SwipePager";
import { Tabs } from "../../ui/Tabs";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./TemplateCenterPage.module.css";
import { templateFeed } from "./templateFeed";
import { TemplateList } from "./TemplateList";

/**
 * A function rather than a constant, so each mounted page gets feeds of its own. The titles serve
 * as pager keys and must differ.
 */
const makeTabs = () => [
  { title: "全部", list: templateFeed() },
  { title: "视频", list: templateFeed(["VIDEO"]) },
  { title: "图片", list: templateFeed(["IMAGE_SET"]) },
];

export const TemplateCenterPage = observer(() => {
  // Passing the function itself makes React build the feeds on the first render and keep them
  // later. Calling it here would build new feeds on each render.
  const [tabs] = useState(makeTabs);
  const [index, setIndex] = useState(0);
  // Turns the feeds of all tabs, not just the visible one, when the person changes. The arrow
  // returns what onPersonChange gives back, and React runs that as the cleanup.
  useEffect(
    () => session.onPersonChange(() => tabs.forEach(({ list }) => void list.turn())),
    [tabs],
  );

  return (
    <main className={styles.page}>
      <TitleBar title="模板中心" />
      <Tabs
        label="模板"
        titles={tabs.map(({ title }) => title)}
        index={index}
        onSelect={setIndex}
      />
      {session.isAuthenticated ? (
        <SwipePager
          index={index}
          onIndexChange={setIndex}
          pages={tabs.map(({ title, list }) => ({
            key: title,
            build: () => <TemplateList list={list} />,
          }))}
        />
      ) : (
        <LoginFirst text="登录后查看模板" />
      )}
    </main>
  );
});
