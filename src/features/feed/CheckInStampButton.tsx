import { session } from "../../api/Session";
import { getCheckInInfo } from "../../api/checkIn";
import { messageOf } from "../../api/ApiError";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import stamp from "./assets/sign-stamp.svg";
import styles from "./CheckInStampButton.module.css";

export function CheckInStampButton() {
  return (
    <button type="button" className={styles.stamp} aria-label="签到" onClick={() => void checkIn()}>
      <img src={stamp} alt="" width={36} height={36} />
    </button>
  );
}

async function checkIn(): Promise<void> {
  if (!session.requireLogin()) return;
  try {
    const [info, { CheckInPopupDialog }] = await Promise.all([
      getCheckInInfo(),
      import("../../services/checkIn/CheckInPopupDialog"),
    ]);
    await CheckInPopupDialog.show(info);
  } catch (failure) {
    CustomSnackBar.showCenterToast(messageOf(failure));
  }
}
