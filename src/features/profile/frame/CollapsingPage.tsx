/*
 * Lays out a page whose header scrolls away above a row of tabs, with one feed list per tab. A
 * single element scrolls for all lists, and `CollapsingScroll` keeps their positions apart. Each
 * `ListView` registers its element there, `attach` supplies the page's parts, and `show` then
 * moves to the chosen list.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { FeedList } from "../../../posts/grid/FeedList";
import { type Screen, useScreen } from "../../../posts/grid/useScreen";
import { PullSpace } from "../../../ui/PullSpace";
import { PullToRefresh } from "../../../ui/PullToRefresh";
import { SwipePager } from "../../../ui/SwipePager";
import { Tabs } from "../../../ui/Tabs";
import styles from "./CollapsingPage.module.css";
import { CollapsingScroll } from "./CollapsingScroll";

/**
 * `title` is also the pager's key, so it must differ between the tabs. Without a `count` the title
 * stands alone.
 */
export interface CollapsingTab {
  readonly title: string;
  readonly count?: number | undefined;
  readonly list: FeedList;
  readonly build: (screen: Screen) => ReactNode;
}

interface Props {
  /** Fills the header, and stays behind the bar once the header has scrolled away. */
  background: ReactNode;
  bar: ReactNode;
  header: ReactNode;
  tabs: readonly CollapsingTab[];
  index: number;
  onIndexChange: (index: number) => void;
  onRefresh: () => Promise<unknown>;
}

/** In the bar and the header, `--gone` tells how far the header has scrolled away, from 0 to 1. */
export const CollapsingPage = observer((props: Props) => {
  const { tabs, index, onIndexChange, onRefresh } = props;
  const page = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLDivElement>(null);
  const header = useRef<HTMLDivElement>(null);
  const body = useRef<HTMLDivElement>(null);
  const screen = useScreen(page);
  // `PullToRefresh` is made once and would hold on to the first `onRefresh`. It goes through this
  // ref, which is renewed after each render.
  const refresh = useRef(onRefresh);
  useEffect(() => void (refresh.current = onRefresh));
  const [pull] = useState(() => new PullToRefresh(async () => void (await refresh.current())));
  const [scroll] = useState(() => new CollapsingScroll());

  // React runs the layout effects of children first, so the first views are registered before
  // this. The effect with `show` must stay below, because it needs the parts set here.
  useLayoutEffect(
    () =>
      scroll.attach({
        page: page.current!,
        bar: bar.current!,
        header: header.current!,
        body: body.current!,
      }),
    [scroll],
  );
  const { list } = tabs[index]!;
  useLayoutEffect(() => scroll.show(list), [scroll, list]);
  // Listens to the list on show only, and changes over with the tab.
  useEffect(() => list.returns.listen(() => scroll.returnToTop()), [scroll, list]);

  // A tap on the current tab scrolls back to the top. The capture handlers align the neighbouring
  // lists before the pager gets the touch or wheel event, so a swipe finds them in place.
  return (
    <div ref={page} className={styles.page}>
      <PullSpace pull={pull} scroller={page}>
        <div ref={bar} className={styles.bar}>
          {props.bar}
        </div>
        <div ref={header} className={styles.header}>
          <div className={styles.background}>{props.background}</div>
          <div className={styles.content}>{props.header}</div>
        </div>
        <Tabs
          titles={tabs.map(({ title, count }) => [title, count].join(" "))}
          index={index}
          onSelect={(at) => (at === index ? scroll.returnToTop() : onIndexChange(at))}
          className={styles.tabs}
        />
        <div
          ref={body}
          className={styles.body}
          onTouchStartCapture={() => scroll.align()}
          onWheelCapture={() => scroll.align()}
        >
          <SwipePager
            index={index}
            onIndexChange={onIndexChange}
            pages={tabs.map((tab) => ({
              key: tab.title,
              build: () => (
                <ListView scroll={scroll} list={tab.list}>
                  {tab.build(screen)}
                </ListView>
              ),
            }))}
          />
        </div>
      </PullSpace>
    </div>
  );
});

interface ListViewProps {
  scroll: CollapsingScroll;
  list: FeedList;
  children: ReactNode;
}

function ListView({ scroll, list, children }: ListViewProps) {
  const view = useRef<HTMLDivElement>(null);
  // A layout effect, so that the view is known before the page's own effects measure it.
  useLayoutEffect(() => scroll.addView(list, view.current!), [scroll, list]);
  return <div ref={view}>{children}</div>;
}
