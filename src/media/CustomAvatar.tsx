/*
 * Shows a person's picture, or the first character of the name if there is no `url` or the picture
 * fails. A name that yields no character gives "U".
 */
import { firstCharacters } from "../ui/format/firstCharacters";
import { CachedImage } from "./CachedImage";
import styles from "./CustomAvatar.module.css";
import { square } from "./ShownSize";

interface Props {
  url: string;
  name: string;
  size: number;
}

export function CustomAvatar({ url, name, size }: Props) {
  // The letter grows with the disc: a size of 50 gives 20 pixels.
  const initial = (
    <span className={styles.initial} style={{ fontSize: size * 0.4 }}>
      {firstCharacters(name, 1) || "U"}
    </span>
  );

  // The size is set on the disc, so the layout stays the same whichever of the two it holds.
  return (
    <span className={styles.disc} style={{ width: size, height: size }}>
      {url ? (
        <CachedImage
          url={url}
          shown={square(size)}
          alt={name}
          placeholder={<span />}
          errorView={initial}
          fade={false}
        />
      ) : (
        initial
      )}
    </span>
  );
}
