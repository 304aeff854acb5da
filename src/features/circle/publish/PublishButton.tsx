/*
 * Shows the button that starts a new post and leads through login and the choice of a kind.
 */
import { session } from "../../../api/Session";
import { pages } from "../../../kernel/PageStack";
import { Icon } from "../../../ui/Icon";
import styles from "./PublishButton.module.css";
import { PublishMenu } from "./PublishMenu";

export const PublishButton = ({ isAside }: { isAside: boolean }) => (
  <button type="button" className={styles.button} data-aside={isAside} onClick={() => void offer()}>
    <Icon name="write" size={22} />
    发圈
  </button>
);

/**
 * Ends quietly if login isn't completed, or if the menu closes without a choice and begin is
 * undefined.
 */
async function offer(): Promise<void> {
  if (!(await session.login())) return;
  const begin = await pages.openOverlay<() => void>(<PublishMenu />);
  begin?.();
}
