import { CachedImage } from "../../../media/CachedImage";
import styles from "./ProfileHeader.module.css";

/** The person's own picture, or the house's evening colours. */
export const ProfileBackground = ({ url }: { url: string | undefined }) => (
  <div className={styles.background}>
    {url && <CachedImage url={url} placeholder={<span />} errorView={<span />} />}
  </div>
);
