/*
 * Offers three kinds of posts to publish and reports the choice to whoever opened the overlay. The
 * menu doesn't start an editor itself: it removes its own page with the chosen begin function as
 * the result, and the opener calls it.
 */
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { articlePage } from "../../../posts/publish/articlePage";
import { editorPage } from "../../../posts/publish/editorPage";
import { CloseButton } from "../../../ui/CloseButton";
import { Icon, type IconName } from "../../../ui/Icon";
import { Overlay } from "../../../ui/Overlay";
import button from "./PublishButton.module.css";
import styles from "./PublishMenu.module.css";

/**
 * A new kind needs just an entry here. Titles serve as React keys, so they must differ.
 */
const WAYS: readonly { icon: IconName; title: string; begin: () => unknown }[] = [
  {
    icon: "picture",
    title: "发表帖子",
    begin: () => editorPage.open({ circleMediaMode: "post" }),
  },
  {
    icon: "film",
    title: "发表视频",
    begin: () => editorPage.open({ circleMediaMode: "video" }),
  },
  {
    icon: "article",
    title: "发表长文",
    begin: () => articlePage.open({}),
  },
];

/**
 * The page from usePage is this overlay's own, so remove takes away the menu and not whatever else
 * is open. The function is passed uncalled; calling it here would open the editor while the menu
 * still stands.
 */
export function PublishMenu() {
  const page = usePage();
  return (
    <Overlay dismissible>
      <div className={styles.menu} role="dialog" aria-modal="true" aria-label="发表">
        {WAYS.map(({ icon, title, begin }) => (
          <button key={title} type="button" onClick={() => pages.remove(page, begin)}>
            <Icon name={icon} />
            <span>{title}</span>
            <Icon name="chevronRight" size={20} />
          </button>
        ))}
      </div>
      <CloseButton className={`${button.button} ${styles.close}`} />
    </Overlay>
  );
}
