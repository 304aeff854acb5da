/*
 * Shows the signed-in person's page, or the guest page if nobody is signed in. `PersonPage`
 * creates the controller, links it to the page's life (visits, returns, tab changes, back steps)
 * and passes it to the header, bars and lists. The controller holds the tab and the stage, so a
 * swipe goes through `selectTab` and comes back as a new `index`.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useMemo, useRef } from "react";
import { session } from "../../../api/Session";
import { useBackStep, usePageController, useReturn } from "../../../kernel/PageContext";
import { CollapsingPage, type CollapsingTab } from "../frame/CollapsingPage";
import { GuestPage } from "./GuestPage";
import { MY_TABS, MyController, type MyTab } from "./MyController";
import { MyBackground, MyHeader } from "./MyHeader";
import { MyList } from "./MyList";
import styles from "./MyPage.module.css";
import type { MyVisit } from "./myPage";
import { MyToolbar } from "./MyToolbar";
import { SelectionBar } from "./SelectionBar";
import { WorksBar } from "./WorksBar";

interface Props {
  visit?: MyVisit | undefined;
  /** Among the app's main tabs, whether this one is selected. */
  isActive?: boolean;
  /** Hides the app's bottom bar while works are being selected. */
  onFocusChange?: (isFocused: boolean) => void;
}

const TITLES: Record<MyTab, string> = {
  works: "作品",
  liked: "赞过",
  favorites: "收藏",
  history: "浏览记录",
};

/**
 * The key makes React build a new `PersonPage`, and with it a new controller, when another person
 * signs in. Whether `onFocusChange` was passed also tells a main tab from a page opened by itself,
 * which needs a way back.
 */
export const MyPage = observer((props: Props) => {
  const { currentUser } = session;
  const isTab = props.onFocusChange !== undefined;
  return currentUser ? (
    <PersonPage key={currentUser.id} {...props} />
  ) : (
    <GuestPage hasBack={!isTab} />
  );
});

const PersonPage = observer(({ visit, isActive = true, onFocusChange }: Props) => {
  const my = usePageController(() => new MyController());
  const { selection } = my;
  const isSelecting = selection.isOn;

  const wanted = visit?.publishLocate;
  // Runs again only for a new `publishLocate` object, so ordinary redraws don't pull the person
  // back to that work.
  useEffect(() => wanted && my.locate(wanted), [my, wanted]);

  useReturn(() => isActive && my.renew());
  // Starts with the current value, so the first render doesn't renew. Going from active to
  // inactive calls `turnAway`, and coming back calls `renew` once.
  const wasActive = useRef(isActive);
  useEffect(() => {
    if (isActive && !wasActive.current) my.renew();
    if (!isActive) my.turnAway();
    wasActive.current = isActive;
  }, [my, isActive]);

  // While works are being selected, a step back ends the selection instead of leaving the page.
  useBackStep(isSelecting ? () => selection.end() : undefined);
  useEffect(() => {
    if (!isSelecting) return;
    onFocusChange?.(true);
    // Also runs when the page is removed during a selection, which would otherwise leave the app
    // in its focused state.
    return () => onFocusChange?.(false);
  }, [isSelecting, onFocusChange]);

  // Read here and listed as a dependency, so a new stage rebuilds the tabs. The key on `MyList`
  // then mounts a fresh list instead of reusing the former stage's.
  const { stage } = my;
  const tabs = useMemo(
    () =>
      MY_TABS.map((tab): CollapsingTab => {
        const name = tab === "works" ? stage : tab;
        return {
          title: TITLES[tab],
          list: my.lists[name],
          build: (screen) => (
            <>
              {tab === "works" && <WorksBar my={my} />}
              <MyList key={name} my={my} name={name} screen={screen} />
            </>
          ),
        };
      }),
    [my, stage],
  );

  return (
    <main className={styles.page}>
      <h1 className={styles.spoken}>我的</h1>
      <CollapsingPage
        background={<MyBackground isActive={isActive} />}
        bar={<MyToolbar my={my} hasBack={!onFocusChange} />}
        header={<MyHeader />}
        tabs={tabs}
        index={MY_TABS.indexOf(my.tab)}
        onIndexChange={(index) => my.selectTab(MY_TABS[index]!)}
        onRefresh={() => my.refresh()}
      />
      {isSelecting && <SelectionBar my={my} />}
    </main>
  );
});
