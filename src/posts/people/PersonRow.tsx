/*
 * Draws one person as a list item: a button with picture, name and bio that opens the person's
 * page, then the controls that the caller passes as children. The children stand beside that
 * button and not in it, so a tap on them doesn't open the page too.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import type { Person } from "../../api/Person";
import { CustomAvatar } from "../../media/CustomAvatar";
import { Icon, type IconName } from "../../ui/Icon";
import { openPersonPage } from "./openPersonPage";
import styles from "./PersonRow.module.css";

interface Props {
  person: Person;
  /**
   * Changes only the name shown here. The opened page still gets `person` with its own name.
   */
  name?: string;
  /**
   * Stands in for a bio that is empty or only spaces.
   */
  noBio?: string;
  children: ReactNode;
}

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
  /**
   * Names the button for screen readers, since it shows only an icon.
   */
  label: string;
  onTap: () => void;
}

export const RowButton = ({ icon, label, onTap }: ButtonProps) => (
  <button type="button" className={styles.button} aria-label={label} onClick={onTap}>
    <Icon name={icon} size={16} />
  </button>
);
