/*
 * Shows the phone in groups, such as 138 0013 8000, while the controller stores bare digits:
 * setPhone removes the spaces again whenever the text changes.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../../i18n/S";
import { groupPhone } from "./groupPhone";
import type { RegisterController } from "./RegisterController";
import { TextField } from "../../../ui/form/TextField";

export const RegisterPhoneField = observer(({ controller }: { controller: RegisterController }) => (
  <TextField
    label={S.phoneNumber}
    type="tel"
    autoComplete="tel-national"
    hint="请输入11位手机号"
    value={groupPhone(controller.answers.phone)}
    error={controller.errors.phone}
    onText={controller.setPhone}
  />
));
