/*
 * Lets a person reach support in up to three ways: a QR code to scan or save, a button that opens
 * the support chat, and an email address to copy. The code and the email address are cards of
 * their own, each with its own asynchronous action that ends in a toast. The email card appears
 * only if the environment names an address. The wording comes from `feedbackTexts`, which each
 * component asks for when it renders.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { environment } from "../../api/environment";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { copyText } from "../../platform/copyText";
import { saveToDevice } from "../../media/saveToDevice";
import { openingSupportChat, openSupportChat } from "../../services/openSupportChat";
import { ActionSheet } from "../../ui/ActionSheet";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { Icon } from "../../ui/Icon";
import { Spinner } from "../../ui/Spinner";
import { TitleBar } from "../../ui/TitleBar";
import { useLongPress } from "../../ui/useLongPress";
import { drawQrCode } from "./drawQrCode";
import styles from "./FeedbackPage.module.css";
import { feedbackTexts } from "./feedbackTexts";

export const FeedbackPage = observer(() => {
  const texts = feedbackTexts();
  return (
    <DefaultGradientBackground>
      <TitleBar title={texts.title}>
        <button type="button" aria-label="帮助中心" onClick={() => void pages.open("/help-center")}>
          <Icon name="help" />
        </button>
      </TitleBar>
      <div className={styles.scroller}>
        <CodeCard />
        <button
          type="button"
          className={styles.contact}
          onClick={() => void openSupportChat(texts.noSupport)}
        >
          {openingSupportChat.isBusy ? <Spinner size={20} /> : <Icon name="chat" size={20} />}
          {texts.contact}
        </button>
        {environment.supportEmail && <EmailCard />}
      </div>
    </DefaultGradientBackground>
  );
});

const CodeCard = observer(() => {
  const texts = feedbackTexts();
  const page = usePage();
  // The initializer draws the code once for as long as the card is mounted, not with each render.
  // The result is an address that serves both as the image's source and as what `offerToSave`
  // fetches.
  const [code] = useState(() => drawQrCode(`${environment.h5BaseUrl}/support`));
  const codePicture = useLongPress<HTMLButtonElement>(() => void offerToSave());

  // Reached by a long press as well as by a plain click. Closing the sheet without a choice ends
  // it silently.
  async function offerToSave() {
    if (!(await ActionSheet.show([{ label: texts.saveToAlbum, value: true }]))) return;
    try {
      // Fetching the picture's own address turns it into a blob, the form handed to
      // `saveToDevice`.
      const picture = await (await fetch(code)).blob();
      // A falsy result from `saveToDevice` shows no toast at all, neither for success nor for
      // failure; only a thrown error leads to `notSaved`. Saving may outlast the page, so the
      // scope is checked after the wait.
      if (!(await saveToDevice(picture, "nimbo_qr.png")) || page.scope.ended) return;
      CustomSnackBar.showCenterToast(texts.saved, { icon: "checkCircle" });
    } catch {
      if (!page.scope.ended) CustomSnackBar.showCenterToast(texts.notSaved);
    }
  }

  return (
    <section className={styles.code}>
      <h2>{texts.scanToReport}</h2>
      <p>{texts.holdToSave}</p>
      <button
        type="button"
        ref={codePicture}
        className={styles.picture}
        aria-label={texts.saveToAlbum}
        onClick={() => void offerToSave()}
      >
        <img src={code} alt="" />
      </button>
    </section>
  );
});

const EmailCard = observer(() => {
  const texts = feedbackTexts();

  // Here a falsy result does count as a failure and gets a toast.
  async function copy() {
    if (await copyText(environment.supportEmail))
      CustomSnackBar.showCenterToast(texts.copied, { icon: "checkCircle" });
    else CustomSnackBar.showCenterToast(texts.notCopied);
  }

  return (
    <section className={styles.email}>
      <h2>{texts.email}</h2>
      <div>
        <span>{environment.supportEmail}</span>
        <button
          type="button"
          title={texts.copy}
          aria-label={texts.copy}
          onClick={() => void copy()}
        >
          <Icon name="copy" size={20} />
        </button>
      </div>
    </section>
  );
});
