/*
 * Draws the main navigation: four destinations that select a tab, and a create button among them
 * that selects none. Taps on a destination go to the controller, whose `selectedIndex` comes back
 * as the highlighted item. The create button instead logs a guest in, offers the ways to begin and
 * then runs the chosen one.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../api/Session";
import { OneAtATime } from "../../kernel/OneAtATime";
import { timesOnTabs } from "../../services/analytics/timesOnTabs";
import { unreadNotices } from "../../services/unreadNotices";
import createIcon from "../../ui/assets/tab-cz.svg";
import { UnreadBadge } from "../../ui/UnreadBadge";
import type { TabShellController } from "./TabShellController";
import styles from "./BottomNavBar.module.css";
import { CREATE_TAB, destinations, MESSAGES_TAB, type NavDestination } from "./destinations";

interface Props {
  controller: TabShellController;
}

export const BottomNavBar = observer(({ controller }: Props) => {
  // These are four items in the order of `destinations`. The button is inserted at position 2 of a
  // copy, which makes it the third of five, with two items on either side.
  const items = destinations.map((destination) => (
    <NavItem
      key={destination.index}
      destination={destination}
      selected={destination.index === controller.selectedIndex}
      badge={destination.index === MESSAGES_TAB ? unreadNotices.total : 0}
      onTap={() => controller.onDestinationSelected(destination.index)}
    />
  ));
  const createButton = (
    <button
      key="create"
      type="button"
      className={styles.item}
      aria-label="创作"
      onClick={() => {
        timesOnTabs.reportPublishClick();
        void startCreating();
      }}
    >
      <img className={styles.create} src={createIcon} alt="" width={40} height={32} />
    </button>
  );

  return (
    <nav className={styles.bar} data-visible={controller.bottomBarVisible} aria-label="主导航">
      {items.toSpliced(CREATE_TAB, 0, createButton)}
    </nav>
  );
});

/**
 * Kept at module level, so that it outlives a render and is shared by every tap.
 */
const starting = new OneAtATime();

async function startCreating(): Promise<void> {
  // Gives undefined when the login isn't completed, and otherwise what the sheet returns. The
  // sheet's module is imported only after the login, so drawing the bar doesn't load it.
  const begin = await starting.run(async () => {
    if (!(await session.login())) return undefined;
    const { offerBeginnings } = await import("./offerBeginnings");
    return offerBeginnings();
  });
  // The chosen action runs after `starting.run` has settled, so the time spent in it isn't part of
  // the guarded run.
  await begin?.();
}

interface ItemProps {
  destination: NavDestination;
  selected: boolean;
  badge: number;
  onTap: () => void;
}

function NavItem({ destination, selected, badge, onTap }: ItemProps) {
  const { label, selectedAsset, unselectedAsset } = destination;
  return (
    <button
      type="button"
      className={styles.item}
      aria-current={selected ? "page" : undefined}
      onClick={onTap}
    >
      <span className={styles.icon}>
        <img src={selected ? selectedAsset : unselectedAsset} alt="" width={20} height={20} />
        <UnreadBadge count={badge} className={styles.badge} />
      </span>
      {label}
    </button>
  );
}
