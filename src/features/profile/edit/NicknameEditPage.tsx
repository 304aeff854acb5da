/*
 * Lets the person change their nickname. The save button sits in the title bar, outside the form,
 * and reaches it through the form's id, so the two must stay equal. Checking, asking and storing
 * are left to the controller with the `NAME` rules.
 */
import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { LONGEST_NAME } from "../../../services/ownProfile";
import { TextField } from "../../../ui/form/TextField";
import { TitleBar } from "../../../ui/TitleBar";
import { NAME, OwnTextController } from "./OwnTextController";
import styles from "./TextEditPage.module.css";

export const NicknameEditPage = observer(() => {
  const page = usePage();
  // The controller gets the closing of the page as a callback, so it needs no knowledge of the
  // page.
  const name = usePageController(() => new OwnTextController(NAME, () => pages.remove(page)));

  return (
    <main className={styles.page}>
      <TitleBar title="修改昵称">
        <button type="submit" form="nickname" className={styles.save}>
          保存
        </button>
      </TitleBar>
      <form
        id="nickname"
        className={styles.form}
        onSubmit={(event) => {
          // Without this the browser would submit the form itself and load the document anew.
          event.preventDefault();
          void name.save();
        }}
      >
        <TextField
          aria-label="昵称"
          hint="请输入昵称"
          limit={LONGEST_NAME}
          enterKeyHint="done"
          value={name.text}
          onText={(text) => name.type(text)}
        />
      </form>
      <p className={styles.note}>请设置2-32字符,不包括@&lt;&gt;/等无效字符,7天内仅可修改一次名字</p>
    </main>
  );
});
