import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import type { Person } from "../../api/Person";
import { CustomAvatar } from "../../media/CustomAvatar";
import { Icon, type IconName } from "../../ui/Icon";
import { openPersonPage } from "./openPersonPage";
import styles from "./PersonRow.module.css";

interface Props {
  person: Person;
  /** In place of the name that they gave themselves. */
  name?: string;
  /** Said of those who say nothing of themselves. */
  noBio?: string;
  /** What can be done about them: a `FollowButton`, and perhaps `RowButton`s. */
  children: ReactNode;
}

/** Somebody in a list of people. */
export const PersonRow = observer(
  ({ person, name = person.name, noBio = "暂无个性签名", children }: Props) => (
    <li className={styles.row}>
      <button type="button" className={styles.person} onClick={() => openPersonPage(person)}>
        <CustomAvatar url={person.avatarUrl} name={name} size={44} />
        <span>
          <strong>{name}</strong>
          <small>{person.bio.trim() || noBio}</small>
        </span>
      </button>
      {children}
    </li>
  ),
);

interface ButtonProps {
  icon: IconName;
  label: string;
  onTap: () => void;
}

/** Something else to do about the person, at the end of the row. */
export const RowButton = ({ icon, label, onTap }: ButtonProps) => (
  <button type="button" className={styles.button} aria-label={label} onClick={onTap}>
    <Icon name={icon} size={16} />
  </button>
);
