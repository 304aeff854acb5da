/*
 * Keeps the error log as one text for a page to show, and offers copying, clearing and the switch
 * for the developer entries. Opening reads the stored text; the entries are parsed from it on
 * demand, so setting the text is all it takes to change the list.
 */
import { makeAutoObservable } from "mobx";
import { S } from "../../../i18n/S";
import { bestEffort } from "../../../kernel/bestEffort";
import { clearLog, readLog } from "../../../services/errorLog";
import { copyAndTell } from "../../../ui/copyAndTell";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type LogEntry, parseLogs } from "./parseLogs";

export class LogsController {
  text = "";
  hasDeveloperEntries = false;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    bestEffort(readLog().then((text) => this.show(text)));
  }

  /**
   * A computed value in MobX: while a component observes it, the log is parsed again only after
   * the text has changed.
   */
  get entries(): LogEntry[] {
    return parseLogs(this.text);
  }

  toggleDeveloperEntries(): void {
    this.hasDeveloperEntries = !this.hasDeveloperEntries;
    CustomSnackBar.showCenterToast(
      this.hasDeveloperEntries ? "开发者选项已启用" : "开发者选项已隐藏",
    );
  }

  async copyAll(): Promise<void> {
    if (!this.text) return CustomSnackBar.showCenterToast(S.noData);
    await copyAndTell(this.text, S.copiedSuccessfully);
  }

  /**
   * The body lacks its date line, so the date appears in the toast alone.
   */
  copyEntry({ date, body }: LogEntry): Promise<void> {
    return copyAndTell(body, S.logCopiedToClipboard(date ?? S.errorLogs));
  }

  async clear(): Promise<void> {
    // The stored log goes first: if this rejects, the text stays on show and no toast reports
    // success.
    await clearLog();
    this.show("");
    CustomSnackBar.showCenterToast(S.logsCleared);
  }

  private show(text: string): void {
    this.text = text;
  }
}
