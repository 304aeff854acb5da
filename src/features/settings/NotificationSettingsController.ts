import { makeAutoObservable } from "mobx";
import { getMessageConfig, type MessagePushConfig, updateMessageConfig } from "../../api/messages";
import { Loaded } from "../../kernel/Loaded";
import { OneAtATime } from "../../kernel/OneAtATime";
import { Scope } from "../../kernel/Scope";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

/** What may reach the signed-in person's phone as a push. The server keeps it. */
export class NotificationSettingsController {
  readonly scope = new Scope();
  readonly #config = new Loaded(getMessageConfig);
  readonly #saving = new OneAtATime();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    void this.load();
  }

  /** None until it is loaded: a switch sends them all, so none may be a guess. */
  get config(): MessagePushConfig | undefined {
    return this.#config.value;
  }

  get error(): unknown {
    return this.#config.error;
  }

  async load(): Promise<void> {
    await this.#config.refresh();
    if (this.error) this.tell("获取通知设置失败");
  }

  /** Shows at once. While one change is being saved, another tap does nothing. */
  async set(name: keyof MessagePushConfig, isOn: boolean): Promise<void> {
    await this.#saving.run(async () => {
      const former = this.config;
      if (!former) return;
      const wanted = { ...former, [name]: isOn };
      this.#config.set(wanted);
      try {
        await updateMessageConfig(wanted);
      } catch {
        this.#config.set(former);
        this.tell("保存失败，请重试");
      }
    });
  }

  /** Who has left the page meanwhile isn't bothered. */
  private tell(text: string): void {
    if (!this.scope.ended) CustomSnackBar.showCenterToast(text);
  }
}
