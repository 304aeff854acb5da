/*
 * Keeps the status of the app's permissions in an observable map and asks for them on request.
 * Both check and look read all statuses side by side, but only check raises isChecking, so look
 * can renew the list without hiding it. A request records its answer through learn first and then
 * tells the person the outcome, unless the scope has ended.
 */
import { makeAutoObservable } from "mobx";
import { OneAtATime } from "../../kernel/OneAtATime";
import { Scope } from "../../kernel/Scope";
import {
  type PermissionName,
  permissions,
  type PermissionStatus,
} from "../../platform/permissions";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { PermissionHelper } from "../../ui/PermissionHelper";
import { APP_PERMISSIONS, type AppPermission } from "./appPermissions";

export class PermissionController {
  readonly scope = new Scope();
  readonly statuses = new Map<PermissionName, PermissionStatus>();
  /**
   * Starts as true, so the first render waits and doesn't show permissions as denied before their
   * status is known.
   */
  isChecking = true;
  readonly #asking = new OneAtATime();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    void this.check();
  }

  async check(): Promise<void> {
    this.isChecking = true;
    await this.look();
    this.endCheck();
  }

  async look(): Promise<void> {
    // A status call that rejects counts as denied. One failure therefore can't reject the
    // Promise.all and leave isChecking raised.
    const learning = APP_PERMISSIONS.map(async ({ permission }) =>
      this.learn(permission, await permissions.status(permission).catch(() => "denied")),
    );
    await Promise.all(learning);
  }

  request(wanted: AppPermission): void {
    void this.#asking.run(() => this.ask(wanted));
  }

  private async ask({ permission, title, description }: AppPermission): Promise<void> {
    try {
      const status = await permissions.request(permission);
      // Comes before the scope check, so the map is updated even if the messages are held back.
      this.learn(permission, status);
      if (this.scope.ended) return;
      // The statuses restricted, limited and provisional get no message; only the map changes.
      if (status === "granted") CustomSnackBar.showCenterToast(`${title}已授权`);
      // Some browsers refuse without a question. Without a message, the tap would seem to have no effect.
      else if (status === "denied") CustomSnackBar.showCenterToast(`${title}未获授权`);
      else if (status === "permanentlyDenied")
        void PermissionHelper.showSettings({
          title: `${title}被永久拒绝`,
          text: `${title}对于应用功能很重要。请前往系统设置手动开启权限。\n\n${description}`,
        });
    } catch {
      if (!this.scope.ended) CustomSnackBar.showCenterToast(`请求${title}失败`);
    }
  }

  /**
   * Like endCheck, this is a method of its own because code after an await no longer runs inside a
   * MobX action, while a call to a method does.
   */
  private learn(permission: PermissionName, status: PermissionStatus): void {
    this.statuses.set(permission, status);
  }

  private endCheck(): void {
    this.isChecking = false;
  }
}
