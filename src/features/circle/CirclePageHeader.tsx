/*
 * Draws the search entry and the sorting tabs, which come from CIRCLE_TABS, so a tab added there
 * appears here by itself. The header keeps no state: taps go to selectTab, and the observer
 * redraws when circle.tab changes.
 */
import { observer } from "mobx-react-lite";
import { pages } from "../../kernel/PageStack";
import { Icon } from "../../ui/Icon";
import { CIRCLE_TABS, type CircleController } from "./CircleController";
import styles from "./CirclePageHeader.module.css";

/**
 * The chosen tab stays clickable, because selectTab gives a second tap its own meaning.
 */
export const CirclePageHeader = observer(({ circle }: { circle: CircleController }) => (
  <header className={styles.header}>
    <button
      type="button"
      className={styles.search}
      onClick={() => void pages.open("/circle/search")}
    >
      <Icon name="search" size={18} />
      搜索作品
    </button>
    <nav className={styles.tabs} aria-label="排序">
      {CIRCLE_TABS.map(({ key, label }) => (
        <button
          key={key}
          type="button"
          aria-current={key === circle.tab}
          onClick={() => circle.selectTab(key)}
        >
          <span>{label}</span>
        </button>
      ))}
    </nav>
  </header>
));
