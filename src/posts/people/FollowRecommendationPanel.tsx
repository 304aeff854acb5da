/*
 * Draws suggested people, each with a follow button and a button that dismisses the suggestion.
 * The list, its loading state and its failures belong to the `people` object that the caller hands
 * in, and the panel redraws as they change. A dismissal goes back to that object, which removes
 * the person and asks for more once nobody is left. The panel itself asks for people only by
 * `retry` and `refresh`.
 */
import { observer } from "mobx-react-lite";
import { pages } from "../../kernel/PageStack";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import { useComeback } from "../../ui/useComeback";
import { FollowButton } from "./FollowButton";
import styles from "./FollowRecommendationPanel.module.css";
import { PersonRow, RowButton } from "./PersonRow";
import type { RecommendedPeople } from "./RecommendedPeople";

/** The page of followed people and fans, opened at its suggestions. */
const DISCOVER = "/follow-list?initialTab=2";

interface Props {
  /**
   * Owned by the caller, so the suggestions can outlive the panel.
   */
  people: RecommendedPeople;
  /** An empty text keeps its space free. */
  hint?: string;
  /**
   * Handed on to each row. If it is undefined, the row's own default text applies.
   */
  noBio?: string;
  /** Whether a successful follow shows a toast. */
  isAnnounced?: boolean;
  /**
   * Replaces opening the page at `DISCOVER`.
   */
  onDiscover?: () => void;
  /**
   * Without it, no close button is drawn.
   */
  onClose?: () => void;
}

export const FollowRecommendationPanel = observer((props: Props) => {
  const { people, hint, noBio, isAnnounced = false, onClose } = props;
  const { onDiscover = () => void pages.open(DISCOVER) } = props;
  const { list } = people;
  useComeback(list.error, () => list.retry());
  return (
    <section className={styles.panel}>
      {hint !== undefined && <p className={styles.hint}>{hint}</p>}
      <header>
        <h2>您可能感兴趣的人</h2>
        {onClose && (
          <button type="button" onClick={onClose}>
            关闭
          </button>
        )}
      </header>
      {list.isLoading && (
        <p className={styles.loading}>
          <Spinner size={20} />
        </p>
      )}
      {list.hasFailed && list.items.length === 0 && (
        <button type="button" className={styles.retry} onClick={() => void list.refresh()}>
          加载失败，点击重试
        </button>
      )}
      <ul>
        {list.items.map((person) => (
          <PersonRow key={person.id} person={person} noBio={noBio}>
            <FollowButton userId={person.id} name={person.name} isAnnounced={isAnnounced} />
            <RowButton
              icon="close"
              label={`不再推荐${person.name}`}
              onTap={() => people.dismiss(person)}
            />
          </PersonRow>
        ))}
      </ul>
      <button type="button" className={styles.discover} onClick={onDiscover}>
        发现更多有趣的人
        <Icon name="chevronRight" size={14} />
      </button>
    </section>
  );
});
