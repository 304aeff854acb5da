import { AT_TOP, CustomSnackBar } from "../../ui/CustomSnackBar";

/** As the rules of the check-in announce it. */
export const tellGuestToRegister = () =>
  CustomSnackBar.showCenterToast("请先注册账号，方可参与签到", AT_TOP);
