import { observer } from "mobx-react-lite";
import { useState } from "react";
import { S } from "../../../i18n/S";
import { Icon } from "../../../ui/Icon";
import { UrlOpen } from "../../../ui/UrlOpen";
import type { RegisterController } from "./RegisterController";
import { TextField } from "../../../ui/form/TextField";
import { RegisterPhoneField } from "./RegisterPhoneField";
import styles from "./RegisterPage.module.css";

export const BasicInfoStep = observer(({ controller }: { controller: RegisterController }) => {
  const { answers, errors, setAnswer } = controller;
  const [passwordVisible, setPasswordVisible] = useState(false);

  return (
    <>
      <h2>{S.basicInfo}</h2>
      <TextField
        label={S.username}
        autoComplete="nickname"
        maxLength={30}
        value={answers.username}
        error={errors.username}
        onText={(text) => setAnswer("username", text)}
      />
      <TextField
        label={S.password}
        type={passwordVisible ? "text" : "password"}
        autoComplete="new-password"
        value={answers.password}
        error={errors.password}
        onText={(text) => setAnswer("password", text)}
      >
        <button
          type="button"
          className={styles.eye}
          aria-label={passwordVisible ? "隐藏密码" : "显示密码"}
          onClick={() => setPasswordVisible(!passwordVisible)}
        >
          <Icon name={passwordVisible ? "eye" : "eyeOff"} size={22} />
        </button>
      </TextField>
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
