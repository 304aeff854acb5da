import { AT_TOP, CustomSnackBar } from "../../ui/CustomSnackBar";

/** `checkInRules.ts` quotes this message, so change both. */
export const tellGuestToRegister = () =>
  CustomSnackBar.showCenterToast("请先注册账号，方可参与签到", AT_TOP);
