import { CustomAvatar } from "../../../media/CustomAvatar";
import { openPersonPage } from "../../../posts/people/openPersonPage";
import type { FoundPerson } from "../../../posts/calls/search";
import { UsernameDisplay } from "../../../ui/format/UsernameDisplay";
import { Icon } from "../../../ui/Icon";
import styles from "./TopPeople.module.css";

const MOST = 4;

interface Props {
  people: readonly FoundPerson[];
  onAll: () => void;
}

export const TopPeople = ({ people, onAll }: Props) => (
  <section className={styles.panel} aria-label="相关用户">
    <div className={styles.people}>
      {people.slice(0, MOST).map((person) => (
        <button key={person.id} type="button" onClick={() => openPersonPage(person)}>
          <CustomAvatar url={person.avatarUrl} name={person.name} size={46} />
          <strong>{UsernameDisplay.toFriendlyUsername(person.name)}</strong>
          <small>粉丝：{person.fansCount ?? "--"}</small>
        </button>
      ))}
    </div>
    {people.length > MOST && (
      <button type="button" className={styles.all} onClick={onAll}>
        查看所有用户
        <Icon name="chevronRight" size={14} />
      </button>
    )}
  </section>
);
