/*
 * Shows the first step of the registration: name, password, phone and the agreement. The answers
 * live in the controller, so they are still there when the person returns from a later step.
 * Errors arrive in one go when the form is submitted, and typing in a field clears that field's
 * error. The agreement has no error text of its own, since the controller answers a missing tick
 * with a toast.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../../i18n/S";
import { LONGEST_NAME } from "../../../services/ownProfile";
import { UrlOpen } from "../../../ui/UrlOpen";
import { PasswordField } from "../components/PasswordField";
import type { RegisterController } from "./RegisterController";
import { TextField } from "../../../ui/form/TextField";
import { RegisterPhoneField } from "./RegisterPhoneField";
import styles from "./RegisterPage.module.css";

export const BasicInfoStep = observer(({ controller }: { controller: RegisterController }) => {
  // setAnswer can be taken off the controller because the controller binds its methods. Reading
  // answers and errors during render is what makes this observer follow them.
  const { answers, errors, setAnswer } = controller;

  return (
    <>
      <h2>{S.basicInfo}</h2>
      <TextField
        label={S.username}
        autoComplete="nickname"
        limit={LONGEST_NAME}
        value={answers.username}
        error={errors.username}
        onText={(text) => setAnswer("username", text)}
      />
      <PasswordField
        label={S.password}
        autoComplete="new-password"
        value={answers.password}
        error={errors.password}
        onText={(text) => setAnswer("password", text)}
      />
      <TextField
        label={S.confirmPassword}
        type="password"
        autoComplete="new-password"
        value={answers.confirmPassword}
        error={errors.confirmPassword}
        onText={(text) => setAnswer("confirmPassword", text)}
      />
      <RegisterPhoneField controller={controller} />
      <div className={styles.agreement}>
        <label>
          <input
            type="checkbox"
            checked={controller.agreeToProtocol}
            onChange={controller.toggleAgreeToProtocol}
          />
          {S.agreeStatement}
        </label>
        <button type="button" onClick={UrlOpen.openServiceAgreement}>
          {S.serviceAgreement}
        </button>
        <button type="button" onClick={UrlOpen.openPrivacyPolicy}>
          {S.privacyPolicy}
        </button>
      </div>
    </>
  );
});
