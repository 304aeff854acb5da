/*
 * Draws one item as a list row with picture, name, kind and price. The cart adds a note and a
 * remove button through `note` and `children`, while the checkout passes the item alone.
 */
import type { ReactNode } from "react";
import { CachedImage } from "../../media/CachedImage";
import { square } from "../../media/ShownSize";
import { type CartItem, priceOf } from "../../saved/CartController";
import { priceText } from "../../ui/format/priceText";
import { Icon, type IconName } from "../../ui/Icon";
import { Tag } from "../../ui/Tag";
import styles from "./CartLine.module.css";

/**
 * The `Record` type makes the compiler demand an entry for each item type, so the lookup in
 * `CartLine` needs no fallback. The icon stands in for a picture that can't be shown, and the
 * colour is that of the tag.
 */
const KINDS: Record<CartItem["type"], { name: string; icon: IconName; color: string }> = {
  face: { name: "人脸", icon: "person", color: "#2464c8" },
  script: { name: "剧本", icon: "article", color: "#1c7a45" },
};

interface Props {
  item: CartItem;
  note?: ReactNode;
  children?: ReactNode;
}

export function CartLine({ item, note, children }: Props) {
  const { name, icon, color } = KINDS[item.type];
  return (
    <li className={styles.line}>
      <CachedImage
        className={styles.picture}
        width="var(--picture)"
        height="var(--picture)"
        url={item.imageUrl ?? ""}
        shown={square(80)}
        errorView={
          <span className={styles.sign}>
            <Icon name={icon} size={28} />
          </span>
        }
      />
      <div className={styles.words}>
        <strong>{item.name}</strong>
        {note && <small>{note}</small>}
        <span className={styles.end}>
          <Tag color={color}>{name}</Tag>
          <b>{priceText(priceOf(item))}</b>
        </span>
      </div>
      {children}
    </li>
  );
}
