/*
 * Offers the languages as buttons and stores the tapped code in the languageCode setting. The page
 * holds no state of its own: which button is pressed and carries the check mark is worked out from
 * that setting at each render, and a tap goes through selectLanguage, which writes the same
 * setting.
 */
import { observer } from "mobx-react-lite";
import { FOLLOW_SYSTEM, loadLocale, localeForSetting, S } from "../../i18n/S";
import { bestEffort } from "../../kernel/bestEffort";
import { readSetting, writeSetting } from "../../storage/settings";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./LanguageSelectPage.module.css";

/**
 * The labels are fixed text and not taken from S, so they read the same whatever language is
 * active.
 */
const LANGUAGES = [
  ["en", "English"],
  ["zh_CN", "中文(简体)"],
  ["zh_TW", "中文(繁体)"],
  ["ja", "日本语"],
] as const;

export const LanguageSelectPage = observer(() => {
  const current = readSetting("languageCode");
  // Unlike the languages, the first option has a label from S, which changes with the active
  // language.
  const options = [[FOLLOW_SYSTEM, S.autoSystem] as const, ...LANGUAGES];
  return (
    <main className={styles.page}>
      <TitleBar title={S.language} />
      <div className={styles.card}>
        {options.map(([code, label]) => (
          <button
            key={code}
            type="button"
            className={styles.language}
            aria-pressed={code === current}
            onClick={() => void selectLanguage(code)}
          >
            {label}
            {code === current && <Icon name="check" size={20} />}
          </button>
        ))}
      </div>
    </main>
  );
});

async function selectLanguage(code: string): Promise<void> {
  // A tap on the option already chosen writes nothing and shows no message.
  if (code === readSetting("languageCode")) return;
  // Not awaited, so the code goes on before the write has ended.
  bestEffort(writeSetting("languageCode", code));
  if (code !== FOLLOW_SYSTEM) return;
  // Loads the app's default language, in which the message then appears.
  await loadLocale(localeForSetting(code));
  CustomSnackBar.showCenterToast(S.settingRequiresRestart);
}
