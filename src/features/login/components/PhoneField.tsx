import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import type { LoginController } from "../LoginController";
import { TextField } from "../../../ui/form/TextField";

interface Props {
  controller: LoginController;
  suffixIcon?: ReactNode;
}

const MOBILE = { type: "tel", autoComplete: "tel-national" };
const ACCOUNT = { type: "text", autoComplete: "username", autoCapitalize: "none" };

export const PhoneField = observer(({ controller, suffixIcon }: Props) => (
  <TextField
    {...(controller.mode === "password" ? ACCOUNT : MOBILE)}
    name="phone"
    hint="请输入手机号"
    value={controller.phone}
    onText={controller.setPhone}
  >
    {suffixIcon}
  </TextField>
));
