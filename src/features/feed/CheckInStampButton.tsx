/*
 * Draws the stamp button that opens the check-in popup. Guests get a hint and the login instead,
 * and the tap ends there, so they have to tap again afterwards.
 */
import { session } from "../../api/Session";
import { getCheckInInfo } from "../../api/checkIn";
import { messageOf } from "../../api/ApiError";
import { tellGuestToRegister } from "../../services/checkIn/tellGuestToRegister";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import stamp from "./assets/sign-stamp.svg";
import styles from "./CheckInStampButton.module.css";

export function CheckInStampButton() {
  return (
    <button
      type="button"
      className={styles.stamp}
      aria-label="签到"
      onClick={({ currentTarget }) => void checkIn(currentTarget)}
    >
      <img src={stamp} alt="" width={36} height={36} />
    </button>
  );
}

async function checkIn(button: Element): Promise<void> {
  if (!session.isAuthenticated) {
    tellGuestToRegister();
    return void session.login();
  }
  try {
    // The data and the popup's code load side by side. If either fails, the catch below shows the
    // message and no popup opens.
    const [info, { CheckInPopupDialog }] = await Promise.all([
      getCheckInInfo(),
      import("../../services/checkIn/CheckInPopupDialog"),
    ]);
    // Shows no popup if another page or popup covers the button by now.
    if (!button.closest("[inert]")) await CheckInPopupDialog.show(info);
  } catch (failure) {
    CustomSnackBar.showCenterToast(messageOf(failure));
  }
}
