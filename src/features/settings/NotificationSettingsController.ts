/*
 * Loads the notification switches and saves one tapped switch at a time. A tap shows at once in
 * the held config; save then merges that switch into the server's settings and sends the whole
 * set. The saved settings replace the early value, and a failure puts the former config back.
 * Loading, renewing and saving all write the same Loaded value, so renew stands back while a save
 * is running.
 */
import { makeAutoObservable } from "mobx";
import { doSurely } from "../../api/doSurely";
import {
  getMessageConfig,
  type MessagePushConfig,
  updateMessageConfig,
} from "../../api/messageConfig";
import { Loaded } from "../../kernel/Loaded";
import { OneAtATime } from "../../kernel/OneAtATime";
import { Scope } from "../../kernel/Scope";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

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

  renew(): void {
    // A refresh during a save could bring the settings from before it and flip the tapped switch
    // back on screen.
    if (!this.#saving.isBusy) void this.#config.refresh();
  }

  async set(name: keyof MessagePushConfig, isOn: boolean): Promise<void> {
    await this.#saving.run(async () => {
      const former = this.config;
      // Before the first load there is nothing to change or restore, so the tap is ignored.
      if (!former) return;
      this.#config.set({ ...former, [name]: isOn });
      try {
        // The result can differ from the early value in other switches too, when another device
        // has changed them.
        this.#config.set(await save(name, isOn));
      } catch {
        this.#config.set(former);
        this.tell("保存失败，请重试");
      }
    });
  }

  /**
   * A load or save can end after the scope has; its message is then dropped.
   */
  private tell(text: string): void {
    if (!this.scope.ended) CustomSnackBar.showCenterToast(text);
  }
}

/** The server takes all settings at once, so the others are read again and sent along. */
function save(name: keyof MessagePushConfig, isOn: boolean): Promise<MessagePushConfig> {
  return doSurely({
    look: getMessageConfig,
    act: async (known) => {
      // The computed key comes last, so it wins over the value just read for the same switch.
      const wanted = { ...(known ?? (await getMessageConfig())), [name]: isOn };
      await updateMessageConfig(wanted);
      return wanted;
    },
    // Only the tapped switch counts here. Differences in the others don't matter, as another
    // device may have made them.
    resultBetween: (_, present) => (present[name] === isOn ? present : undefined),
  });
}
