import { observer } from "mobx-react-lite";
import { pages } from "../../kernel/PageStack";
import { CustomAvatar } from "../../media/CustomAvatar";
import type { FollowUser } from "../../api/follow";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import { FollowButton } from "../FollowButton";
import { openPersonPage } from "../openPersonPage";
import styles from "./FollowRecommendationPanel.module.css";
import type { RecommendedPeople } from "./RecommendedPeople";

/** The suggestions on the page for finding people. */
const DISCOVER = "/follow-list?initialTab=2";

interface Props {
  people: RecommendedPeople;
  /** What the list stands in place of, or after. */
  hint: string;
}

/** People to follow, for places where the feed has nothing more to show. */
export const FollowRecommendationPanel = observer(({ people, hint }: Props) => {
  const { list } = people;
  return (
    <section className={styles.panel}>
      <p className={styles.hint}>{hint}</p>
      <h2>您可能感兴趣的人</h2>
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
          <PersonRow key={person.id} person={person} onDismiss={() => people.dismiss(person)} />
        ))}
      </ul>
      <button type="button" className={styles.discover} onClick={() => void pages.open(DISCOVER)}>
        发现更多有趣的人
        <Icon name="chevronRight" size={14} />
      </button>
    </section>
  );
});

interface RowProps {
  person: FollowUser;
  onDismiss: () => void;
}

function PersonRow({ person, onDismiss }: RowProps) {
  const { id, name, avatarUrl, bio, isFollowed } = person;
  return (
    <li className={styles.row}>
      <button type="button" className={styles.person} onClick={() => openPersonPage(id)}>
        <CustomAvatar url={avatarUrl} name={name} size={44} />
        <span>
          <strong>{name}</strong>
          <small>{bio.trim() || "暂无个性签名"}</small>
        </span>
      </button>
      {/* The feed would change under the finger that goes on choosing. */}
      <FollowButton
        userId={id}
        name={name}
        isFollowed={isFollowed}
        notifyHomeFollowFeedChanged={false}
      />
      <button
        type="button"
        className={styles.dismiss}
        aria-label={`不再推荐${name}`}
        onClick={onDismiss}
      >
        <Icon name="close" size={16} />
      </button>
    </li>
  );
}
