/*
 * Lets the user pick one of several tiles in a bottom sheet. `show` opens the sheet as an overlay,
 * and a tap on a tile removes that page with the tile's value, which settles the promise.
 */
import type { ReactNode } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { BottomSheet } from "./BottomSheet";
import { CloseButton } from "./CloseButton";
import { Icon } from "./Icon";
import styles from "./TileSheet.module.css";

interface Tile<Value> {
  /** The URL of a picture, or an icon element. */
  icon: string | ReactNode;
  /**
   * Also the React key, so it must be unique within a sheet.
   */
  title: string;
  subtitle: string;
  value: Value;
}

interface Props {
  label: string;
  tiles: readonly Tile<unknown>[];
}

export const TileSheet = {
  // Undefined means that no tile was chosen, so a tile whose own value is undefined can't be told
  // from that. The view handles values as `unknown`; their type is restored only by this
  // signature.
  show: <Value,>(label: string, tiles: readonly Tile<Value>[]): Promise<Value | undefined> =>
    pages.openOverlay(<TileSheetView label={label} tiles={tiles} />),
};

function TileSheetView({ label, tiles }: Props) {
  const page = usePage();

  return (
    <BottomSheet label={label}>
      <div className={styles.sheet}>
        <span className={styles.handle} />
        {tiles.map(({ icon, title, subtitle, value }) => (
          <button
            key={title}
            type="button"
            className={styles.tile}
            onClick={() => pages.remove(page, value)}
          >
            {typeof icon === "string" ? <img src={icon} alt="" width={24} height={24} /> : icon}
            <span>
              <strong>{title}</strong>
              <small>{subtitle}</small>
            </span>
            <Icon name="chevronRight" size={20} />
          </button>
        ))}
        <CloseButton className={styles.close} size={20} />
      </div>
    </BottomSheet>
  );
}
