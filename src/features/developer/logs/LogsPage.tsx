/*
 * Lists the entries of the error log, each with its date and a button that copies it. The
 * component observes the controller, so a log that is read after the first drawing, or cleared
 * from the menu, changes the list without further calls.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../../i18n/S";
import { usePageController } from "../../../kernel/PageContext";
import { DefaultGradientBackground } from "../../../ui/DefaultGradientBackground";
import { Icon } from "../../../ui/Icon";
import { NoData } from "../../../ui/NoData";
import { TitleBar } from "../../../ui/TitleBar";
import { useLongPress } from "../../../ui/useLongPress";
import { LogsController } from "./LogsController";
import { showLogsMenu } from "./LogsMenu";
import styles from "./LogsPage.module.css";

export const LogsPage = observer(() => {
  const logs = usePageController(() => new LogsController());
  // The developer entries have no visible switch: a long press on the title turns them on or off,
  // and the menu reads that state when it is drawn.
  const titleText = useLongPress<HTMLSpanElement>(() => logs.toggleDeveloperEntries());
  const title = (
    <span ref={titleText} className={styles.title}>
      {S.errorLogs}
    </span>
  );

  // The list is keyed by index because dates will not do as keys: entries may share one or have
  // none, and then the heading falls back to the general title.
  return (
    <DefaultGradientBackground>
      <TitleBar title={title}>
        <button type="button" aria-label="更多" onClick={() => void showLogsMenu(logs)}>
          <Icon name="more" />
        </button>
      </TitleBar>
      <div className={styles.scroller}>
        {logs.entries.length === 0 && <NoData />}
        {logs.entries.map((entry, index) => (
          <article key={index} className={styles.entry}>
            <header>
              <h2>{entry.date ?? S.errorLogs}</h2>
              <button type="button" onClick={() => void logs.copyEntry(entry)}>
                <Icon name="copy" size={18} />
                {S.copy}
              </button>
            </header>
            <pre className={styles.body}>{entry.body}</pre>
          </article>
        ))}
      </div>
    </DefaultGradientBackground>
  );
});
