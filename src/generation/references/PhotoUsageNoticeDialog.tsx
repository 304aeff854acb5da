/*
 * Asks the person to accept the rules for using photos, and remembers a yes in the settings.
 * ensureAccepted opens the dialog only if no yes is stored; NoticeView closes it with true or
 * false, which becomes the result of show.
 */
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { GStorage } from "../../storage/GStorage";
import { Dialog } from "../../ui/Dialog";
import { GradientButton } from "../../ui/GradientButton";
import info from "./assets/info.svg";
import rights from "./assets/rights.svg";
import styles from "./PhotoUsageNoticeDialog.module.css";

/**
 * The key of the stored answer. Under another key, people who have already accepted would be asked
 * again.
 */
const ACCEPTED = "photoUsageNoticeAccepted";

const NOTICES = [
  { icon: info, text: "人脸照片在图片合成后会立即删除，不会保留你的人脸照片和数据。" },
  {
    icon: rights,
    text: "请确保你使用的照片获得本人授权同意，严禁使用未授权的他人照片。如因照片未授权对他人肖像权造成侵权所产生的法律责任由本人承担。",
  },
];

export const PhotoUsageNoticeDialog = {
  show: (): Promise<boolean | undefined> => pages.openOverlay(<NoticeView />),

  // Returns whether the person may go on. Only true counts as a yes, and a refusal isn't stored,
  // so the next attempt asks again.
  async ensureAccepted(): Promise<boolean> {
    if (GStorage.setting.get(ACCEPTED) === true) return true;
    if ((await PhotoUsageNoticeDialog.show()) !== true) return false;
    await GStorage.setting.put(ACCEPTED, true);
    return true;
  },
};

/**
 * Can't be dismissed, so the person answers with one of the two buttons.
 */
function NoticeView() {
  const page = usePage();

  return (
    <Dialog label="使用须知" dismissible={false}>
      <div className={styles.notice}>
        <h1>使用须知</h1>
        {NOTICES.map(({ icon, text }) => (
          <p key={text}>
            <img src={icon} alt="" width={20} height={20} />
            {text}
          </p>
        ))}
        <div className={styles.answers}>
          <button type="button" onClick={() => pages.remove(page, false)}>
            拒绝
          </button>
          <GradientButton onClick={() => pages.remove(page, true)}>同意</GradientButton>
        </div>
      </div>
    </Dialog>
  );
}
