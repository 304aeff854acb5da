import type { ShotModel } from "../../../api/scripts/ShotModel";
import { hasOtherRatio, isOutdated } from "../shotRules";
import styles from "./tab.module.css";

/** Why a clip may want to be made again. */
export const ClipSigns = ({ shot, ratio }: { shot: ShotModel; ratio: string }) => (
  <>
    {hasOtherRatio(shot, ratio) && <span className={styles.warning}>比例{shot.videoRatio}</span>}
    {isOutdated(shot) && <span className={styles.warning}>图片已更换</span>}
  </>
);
