/*
 * Fills the header's background with a picture at full screen width, and leaves it empty without a
 * URL or after a failed load.
 */
import { CachedImage } from "../../../media/CachedImage";
import { partOfScreen } from "../../../media/ShownSize";
import styles from "./ProfileHeader.module.css";

export const ProfileBackground = ({ url }: { url: string | undefined }) => (
  <div className={styles.background}>
    {url && (
      <CachedImage url={url} shown={partOfScreen(1)} placeholder={<span />} errorView={<span />} />
    )}
  </div>
);
