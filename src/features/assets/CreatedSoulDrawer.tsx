/*
 * Opens a bottom sheet with the form cards. A tap on a card removes the sheet's own page together
 * with the chosen kind, which becomes the result of `show`.
 */
import { FormCards } from "../../generation/FormCards";
import type { WorkKind } from "../../generation/GenerationModel";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { BottomSheet } from "../../ui/BottomSheet";
import { SheetHeader } from "../../ui/SheetHeader";
import styles from "./CreatedSoulDrawer.module.css";

const TITLE = "请选择生成方式";

/** Asks whether to generate a picture or a video. */
export const CreatedSoulDrawer = {
  show: () => pages.openOverlay<WorkKind>(<Drawer />),
};

function Drawer() {
  // This is the sheet's own entry, so a choice closes the sheet and not the page below it.
  const page = usePage();
  return (
    <BottomSheet label={TITLE}>
      <div className={styles.drawer}>
        <SheetHeader title={TITLE} />
        <div className={styles.cards}>
          <FormCards onChoose={(kind) => pages.remove(page, kind)} />
        </div>
      </div>
    </BottomSheet>
  );
}
