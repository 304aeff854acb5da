/*
 * Warns beside a clip that its ratio differs from the given one, that its picture was replaced, or
 * both.
 */
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { hasOtherRatio, isOutdated } from "../shotRules";
import styles from "./tab.module.css";

export const ClipWarnings = ({ shot, ratio }: { shot: ShotModel; ratio: string }) => (
  <>
    {hasOtherRatio(shot, ratio) && <span className={styles.warning}>比例{shot.videoRatio}</span>}
    {isOutdated(shot) && <span className={styles.warning}>图片已更换</span>}
  </>
);
