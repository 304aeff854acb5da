import { AT_TOP, CustomSnackBar } from "../../ui/CustomSnackBar";

/** The rules of the check-in quote this message. */
export const tellGuestToRegister = () =>
  CustomSnackBar.showCenterToast("请先注册账号，方可参与签到", AT_TOP);
