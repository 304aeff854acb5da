import { makeAutoObservable, runInAction } from "mobx";
import { getMessageConfig, type MessagePushConfig, updateMessageConfig } from "../../api/messages";
import { OneAtATime } from "../../kernel/OneAtATime";
import { Scope } from "../../kernel/Scope";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

/** What may reach the signed-in person's phone as a push. The server keeps it. */
export class NotificationSettingsController {
  /** None until it is loaded: a switch sends them all, so none may be a guess. */
  config: MessagePushConfig | undefined = undefined;
  hasFailed = false;

  readonly scope = new Scope();
  readonly #saving = new OneAtATime();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.hasFailed = false;
    try {
      const config = await getMessageConfig();
      runInAction(() => (this.config = config));
    } catch {
      runInAction(() => (this.hasFailed = true));
      this.tell("获取通知设置失败");
    }
  }

  /** Shows at once. While one change is being saved, another tap does nothing. */
  async set(name: keyof MessagePushConfig, isOn: boolean): Promise<void> {
    await this.#saving.run(async () => {
      const former = this.config;
      if (!former) return;
      const wanted = { ...former, [name]: isOn };
      runInAction(() => (this.config = wanted));
      try {
        await updateMessageConfig(wanted);
      } catch {
        runInAction(() => (this.config = former));
        this.tell("保存失败，请重试");
      }
    });
  }

  /** Who has left the page meanwhile isn't bothered. */
  private tell(text: string): void {
    if (!this.scope.ended) CustomSnackBar.showCenterToast(text);
  }
}
