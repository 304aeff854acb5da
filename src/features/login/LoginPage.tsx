import { observer } from "mobx-react-lite";
import { type CSSProperties, useEffect } from "react";
import { useBackStep, usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { useKeyboardHeight } from "../../platform/useKeyboardHeight";
import { Icon } from "../../ui/Icon";
import { type HomeVisit, loginPage } from "../../api/loginPage";
import { belongToAnother, ownerOfPages } from "../../services/pagesOwner";
import type { PageEntry } from "../../kernel/PageEntry";
import { askForConsent } from "../../ui/PrivacyAgreementDialog";
import { AgreementSection } from "./components/AgreementSection";
import { PasswordLoginForm } from "./components/PasswordLoginForm";
import { RegisterForm } from "./components/RegisterForm";
import { RegisterVerifyCodeView } from "./components/RegisterVerifyCodeView";
import { SmsCodeLoginForm } from "./components/SmsCodeLoginForm";
import styles from "./LoginPage.module.css";
import { LoginController } from "./LoginController";

const HOME = "/home";

const FORMS = {
  verificationCodeInitial: SmsCodeLoginForm,
  verificationCodeInput: SmsCodeLoginForm,
  password: PasswordLoginForm,
  register: RegisterForm,
  registerVerifyCode: RegisterVerifyCodeView,
};

export const LoginPage = observer(() => {
  const page = usePage();
  const controller = usePageController(() => {
    const owner = ownerOfPages();
    const login = new LoginController({ askForConsent, enterApp: () => goOn(page, owner) });
    login.setPhone(loginPage.given(page.content.visit)?.phone ?? "");
    return login;
  });
  useEffect(() => {
    // The browser may reload the app while the person looks up the code.
    const next = loginPage.given(page.content.visit);
    if (next) pages.keep(page, { selectedIndex: next.selectedIndex } satisfies HomeVisit);
  }, [page]);
  useBackStep(controller.canReturnToForm ? () => controller.returnToForm() : undefined);

  const keyboard = { "--keyboard": `${useKeyboardHeight()}px` } as CSSProperties;
  const Form = FORMS[controller.mode];
  const isLogin = Form === SmsCodeLoginForm || Form === PasswordLoginForm;

  return (
    <main className={styles.page}>
      <button
        type="button"
        className={styles.back}
        aria-label="返回"
        onClick={() => goBack(controller)}
      >
        <Icon name="back" size={24} />
      </button>
      <div className={styles.form} style={keyboard}>
        <Form controller={controller} />
      </div>
      {isLogin && (
        <div className={styles.agreement}>
          <AgreementSection controller={controller} />
        </div>
      )}
    </main>
  );
});

function goOn(page: PageEntry, owner: string | undefined) {
  const next = loginPage.given(page.content.visit);
  const isAskedOnTheWay = next && next.selectedIndex === undefined;
  if (isAskedOnTheWay && !belongToAnother(owner)) pages.remove(page);
  else pages.reset(HOME, next);
}

function goBack(controller: LoginController) {
  if (controller.canReturnToForm || pages.entries.length > 1) void pages.back();
  else pages.reset(HOME);
}
