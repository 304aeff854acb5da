import { makeAutoObservable, observableRef, reaction } from "mobx";
import { getActivePackages, type RechargePackage } from "../../api/orders";
import { session } from "../../api/Session";
import { Scope } from "../../kernel/Scope";
import { ownBalance } from "../../services/ownBalance";
import { buyPoints } from "../../services/payment/buyPoints";
import { orderTracker } from "../../services/payment/orderTracker";
import { FIRST_RECHARGE, USUAL_PACKAGES } from "../../services/payment/usualPackages";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

export class RechargeCenterController {
  readonly scope = new Scope();
  /** Undefined until the first attempt to load the packages has ended. */
  packages: readonly RechargePackage[] | undefined = undefined;
  private selectedId: number | undefined = undefined;

  constructor() {
    makeAutoObservable(this, { packages: observableRef });
  }

  get firstRecharge(): RechargePackage | undefined {
    return this.packages?.find(({ type }) => type === FIRST_RECHARGE);
  }

  get dailyPackages(): readonly RechargePackage[] {
    return this.packages?.filter(({ type }) => type !== FIRST_RECHARGE) ?? [];
  }

  get selected(): RechargePackage | undefined {
    return this.packages?.find(({ ruleId }) => ruleId === this.selectedId);
  }

  onOpen(): void {
    this.refresh();
    this.scope.add(session.onPersonChange(() => void this.load()));
    this.scope.add(
      reaction(
        () => orderTracker.settledCount,
        () => void this.load(),
      ),
    );
  }

  refresh(): void {
    void ownBalance.refresh();
    void this.load();
  }

  select({ ruleId }: RechargePackage): void {
    this.selectedId = ruleId;
  }

  async pay(): Promise<void> {
    const { selected } = this;
    if (!selected) return CustomSnackBar.showNotice("提示", "请选择充值金额");
    // The selected package may not exist any more.
    if (!(await buyPoints(selected))) await this.load();
  }

  private async load(): Promise<void> {
    const offered = await getActivePackages().catch(() => []);
    if (!this.scope.ended) this.show(offered);
  }

  private show(offered: readonly RechargePackage[]): void {
    if (offered.length > 0) this.packages = offered;
    this.packages ??= USUAL_PACKAGES;
  }
}
