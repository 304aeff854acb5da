/*
 * Asks for consent to the user agreement and privacy policy. `askForConsent` opens the dialog and
 * waits until its page is removed, which happens through a button or through a change of the
 * stored answer. The links open the two documents through the page stack.
 */
import { useEffect } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { GStorage } from "../storage/GStorage";
import { Dialog } from "./Dialog";
import { GradientButton } from "./GradientButton";
import styles from "./PrivacyAgreementDialog.module.css";

/**
 * Gives `false` unless the page is removed with `true`, so a missing answer never passes as
 * consent.
 */
export async function askForConsent(): Promise<boolean> {
  return (await pages.openOverlay<boolean>(<PrivacyAgreementDialog />)) === true;
}

export function PrivacyAgreementDialog() {
  const page = usePage();

  // Closes when another browser tab changes the stored answer.
  useEffect(
    () =>
      GStorage.setting.watch("privacyAccepted", (accepted) =>
        pages.remove(page, accepted === true),
      ),
    [page],
  );

  // Stores a refusal too, as `false`, then closes the dialog with the same value. The page doesn't
  // wait for the write to finish.
  function answer(accepted: boolean) {
    void GStorage.setting.put("privacyAccepted", accepted);
    pages.remove(page, accepted);
  }

  return (
    <Dialog label="用户协议与隐私政策" dismissible={false}>
      <div className={styles.content}>
        <h1 className={styles.title}>用户协议与隐私政策</h1>
        <p className={styles.text}>
          我已阅读并同意
          <AgreementLink to="/user_agreement">《用户协议》</AgreementLink>和
          <AgreementLink to="/privacy_policy">《隐私政策》</AgreementLink>
        </p>
        <GradientButton className={styles.button} onClick={() => answer(true)}>
          同意
        </GradientButton>
        <button type="button" className={styles.refuse} onClick={() => answer(false)}>
          不同意
        </button>
      </div>
    </Dialog>
  );
}

export function AgreementLink({ to, children }: { to: string; children: string }) {
  return (
    <button type="button" className={styles.link} onClick={() => void pages.open(to)}>
      {children}
    </button>
  );
}
