/*
 * Shows the registration as one form whose middle part changes with the controller's step.
 * Submitting goes to handleRegister whatever the step, and the controller reports back through two
 * callbacks: one resets the page stack to the home page, the other replaces this page with the
 * login.
 */
import { observer } from "mobx-react-lite";
import type { FormEvent } from "react";
import { loginPage } from "../../../api/loginPage";
import { HOME_TAB } from "../../../services/homePage";
import { S } from "../../../i18n/S";
import { useBackStep, usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import logo from "../../../ui/assets/logo-mark.svg";
import { DefaultGradientBackground } from "../../../ui/DefaultGradientBackground";
import { GradientButton } from "../../../ui/GradientButton";
import { TitleBar } from "../../../ui/TitleBar";
import { BasicInfoStep } from "./BasicInfoStep";
import { RegisterController } from "./RegisterController";
import styles from "./RegisterPage.module.css";
import { VerificationMethodStep } from "./VerificationMethodStep";
import { VerificationStep } from "./VerificationStep";

/**
 * Has one view for each RegisterStep; a new step needs an entry here.
 */
const STEP_VIEWS = {
  basicInfo: BasicInfoStep,
  verificationMethod: VerificationMethodStep,
  verification: VerificationStep,
};

export const RegisterPage = observer(() => {
  const page = usePage();
  const controller = usePageController(
    () => new RegisterController({ enterApp: () => pages.reset("/home"), returnToLogin }),
  );
  const Step = STEP_VIEWS[controller.step];
  const isFirst = controller.step === "basicInfo";
  // In the first step there is nothing to step back to, so no handler is given.
  useBackStep(isFirst ? undefined : () => controller.goToPreviousStep());

  // Hoisting lets the controller's factory above refer to this function. It reads the controller
  // only when called, and passes the phone on so it needn't be typed again.
  function returnToLogin() {
    const { location, args } = loginPage.to({
      selectedIndex: HOME_TAB,
      phone: controller.answers.phone,
    });
    pages.replace(page, location, args);
  }

  function submit(event: FormEvent) {
    event.preventDefault();
    void controller.handleRegister();
  }

  // noValidate keeps the browser's own checks from stopping a submit before handleRegister can
  // show its errors. The key mounts each step afresh, so no input or focus carries over from one
  // step to the next.
  return (
    <DefaultGradientBackground>
      <TitleBar />
      <form className={styles.form} onSubmit={submit} noValidate>
        <header className={styles.header}>
          <img src={logo} alt="" width={76} height={76} />
          <h1>{S.createAccount}</h1>
        </header>
        <div key={controller.step} className={styles.step}>
          <Step controller={controller} />
        </div>
        <div className={styles.actions}>
          <button type="button" onClick={isFirst ? returnToLogin : controller.goToPreviousStep}>
            {isFirst ? S.returnToLogin : S.previous}
          </button>
          <GradientButton type="submit" busy={controller.isRegistering}>
            注册
          </GradientButton>
        </div>
      </form>
    </DefaultGradientBackground>
  );
});
