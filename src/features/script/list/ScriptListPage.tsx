/*
 * Shows the scripts of the signed-in user, or a request to sign in. A controller made for each
 * visit supplies the scripts and the loading state, and the observers render again when these
 * change. Only the first part of a long list is drawn, and more follows as the user scrolls.
 */
import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { session } from "../../../api/Session";
import { usePageController, useReturn } from "../../../kernel/PageContext";
import { Approach } from "../../../ui/Approach";
import { CreateButton } from "../../../ui/CreateButton";
import { Icon } from "../../../ui/Icon";
import { LoginFirst } from "../../../ui/LoginFirst";
import { LoadFailed, NoData } from "../../../ui/NoData";
import { PullSpace } from "../../../ui/PullSpace";
import { PullToRefresh } from "../../../ui/PullToRefresh";
import { Spinner } from "../../../ui/Spinner";
import { TitleBar } from "../../../ui/TitleBar";
import { ScriptCard } from "./ScriptCard";
import { ScriptListController } from "./ScriptListController";
import styles from "./ScriptListPage.module.css";

const TITLE = "剧本列表";

/** How many scripts are rendered at first, and added whenever the end of the list comes near. */
const STEP = 20;

export const ScriptListPage = observer(() => {
  // The id is also the key of the list below, so another user gets a fresh controller and starts
  // again from the top instead of inheriting the former state.
  const person = session.currentUser?.id;
  return (
    <main className={styles.page}>
      {person ? (
        <Scripts key={person} />
      ) : (
        <>
          <TitleBar title={TITLE} />
          <LoginFirst text="登录后即可查看和管理您的剧本项目" />
        </>
      )}
    </main>
  );
});

const Scripts = observer(() => {
  const list = usePageController(() => new ScriptListController());
  // Made once through the initializer, since a new one with every render would lose a pull in
  // progress.
  const [pull] = useState(() => new PullToRefresh(list.refresh));
  // Grows by one step at a time: with 45 scripts it goes 20, 40, 60, and then nothing is left to
  // approach. The changing key gives each step a new Approach, which can report being seen once
  // more.
  const [drawn, setDrawn] = useState(STEP);
  const scroller = useRef<HTMLDivElement>(null);
  // Uses load() rather than refresh(), so returning brings the list up to date without showing the
  // spinner.
  useReturn(() => void list.load());

  return (
    <>
      <TitleBar title={TITLE}>
        <button type="button" aria-label="刷新" title="刷新" onClick={() => void list.refresh()}>
          {list.state === "loading" ? <Spinner size={20} /> : <Icon name="refresh" size={22} />}
        </button>
      </TitleBar>
      <div ref={scroller} className={styles.scroller}>
        <PullSpace pull={pull} scroller={scroller}>
          <div className={styles.scripts}>
            {list.scripts.slice(0, drawn).map((script) => (
              <ScriptCard
                key={script.id}
                script={script}
                onOpen={() => void list.open(script)}
                onEdit={() => list.edit(script)}
                onOpenOffer={(id) => list.openOffer(id)}
              />
            ))}
            {drawn < list.scripts.length && (
              <Approach key={drawn} reach="150vh" onSeen={() => setDrawn(drawn + STEP)} />
            )}
          </div>
          {list.scripts.length === 0 && <Nothing list={list} />}
        </PullSpace>
      </div>
      <CreateButton label="创建剧本" onClick={() => list.create()} />
    </>
  );
});

/**
 * Rendered only while the list is empty, so scripts at hand stay in view during a reload or after
 * a failed one.
 */
const Nothing = observer(({ list }: { list: ScriptListController }) => {
  if (list.state === "failed")
    return <LoadFailed error={list.error} onRetry={() => void list.refresh()} />;
  // Only a finished load proves that there are no scripts. Until then the emptiness means waiting,
  // which is what remains below.
  if (list.state === "ready")
    return <NoData text="还没有剧本项目，点击右下角按钮开始创作你的第一个剧本" />;
  return (
    <p className={styles.waiting}>
      <Spinner />
      正在加载剧本数据...
    </p>
  );
});
