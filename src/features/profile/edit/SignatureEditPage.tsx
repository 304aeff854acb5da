/*
 * Lets the person edit their signature with the controller and rules that also serve other profile
 * texts. The limits on characters and lines are given to the text box, as the `BIO` rules bring no
 * check of their own.
 */
import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { TextBox } from "../../../ui/form/TextBox";
import { TitleBar } from "../../../ui/TitleBar";
import { BIO, OwnTextController } from "./OwnTextController";
import styles from "./TextEditPage.module.css";

const LONGEST = 200;
/**
 * If the stored text has 7 lines, up to 7 are accepted; if it has 3, up to 5.
 */
const MOST_LINES = 5;

/**
 * An empty text counts as one line, and a line break at the end adds another: "a\n" has two.
 */
const linesIn = (text: string) => text.split("\n").length;

/** A signature that has too many lines already can be edited, but can't get more lines. */
const tooManyLines = (text: string, former: string) =>
  linesIn(text) > Math.max(MOST_LINES, linesIn(former)) ? `签名最多${MOST_LINES}行` : undefined;

export const SignatureEditPage = observer(() => {
  const page = usePage();
  const bio = usePageController(() => new OwnTextController(BIO, () => pages.remove(page)));

  return (
    <main className={styles.page}>
      <TitleBar title="签名">
        <button type="button" className={styles.save} onClick={() => void bio.save()}>
          保存
        </button>
      </TitleBar>
      <div className={styles.form}>
        <TextBox
          aria-label="签名"
          hint={`最多不超过${LONGEST}个字`}
          lines={MOST_LINES}
          mostLines={MOST_LINES}
          limit={LONGEST}
          refusal={tooManyLines}
          value={bio.text}
          onText={(text) => bio.type(text)}
        />
      </div>
    </main>
  );
});
