/*
 * Shows the editor's heading and, unless the post is bound to the circle, makes it a button that
 * opens a menu of places to publish to. The menu is opened through the page stack, and the tapped
 * entry comes back as the result of the promise that choose awaits. From there it goes to the
 * editor as an ordinary edit.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { PUBLISH_SCOPE, type PublishScope } from "../../../posts/publish/createPost";
import { Icon } from "../../../ui/Icon";
import { Overlay } from "../../../ui/Overlay";
import type { EditorController } from "./EditorController";
import styles from "./ScopeTitle.module.css";

const SCOPES = [
  { scope: PUBLISH_SCOPE.circle, label: "发布至澜朵圈" },
  { scope: PUBLISH_SCOPE.home, label: "发布至首页" },
];

export const ScopeTitle = observer(({ editor }: { editor: EditorController }) => {
  const [isOpen, setOpen] = useState(false);
  // Has to stay below useState, since React needs the same hooks in the same order on every
  // render.
  if (editor.isForCircleOnly) return editor.heading;

  async function choose() {
    setOpen(true);
    const scope = await pages.openOverlay<PublishScope>(
      <ScopeMenu chosen={editor.details.scope} />,
    );
    setOpen(false);
    // A menu that was closed without a choice gives no scope, so the post keeps its own. Comparing
    // with undefined, rather than testing for truth, would let even a scope of 0 through.
    if (scope !== undefined) editor.edit({ scope });
  }

  return (
    <button
      type="button"
      className={styles.title}
      aria-haspopup="dialog"
      aria-expanded={isOpen}
      onClick={() => void choose()}
    >
      {editor.heading}
      <Icon name="chevronRight" size={16} />
    </button>
  );
});

function ScopeMenu({ chosen }: { chosen: PublishScope }) {
  // This is the menu's page, not the editor's, so removing it closes just the menu.
  const page = usePage();
  return (
    <Overlay dismissible>
      <div className={styles.menu} role="dialog" aria-modal="true" aria-label="发布范围">
        {SCOPES.map(({ scope, label }) => (
          <button
            key={scope}
            type="button"
            aria-pressed={scope === chosen}
            onClick={() => pages.remove(page, scope)}
          >
            {label}
            {scope === chosen && <Icon name="check" size={20} />}
          </button>
        ))}
      </div>
    </Overlay>
  );
}
