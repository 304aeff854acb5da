import { makeAutoObservable, reaction } from "mobx";
import { getActivePackages, type RechargePackage } from "../../api/orders";
import { session } from "../../api/Session";
import { Loaded } from "../../kernel/Loaded";
import { Scope } from "../../kernel/Scope";
import { ownBalance } from "../../services/ownBalance";
import { buyPoints } from "../../services/payment/buyPoints";
import { orderTracker } from "../../services/payment/orderTracker";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

export class RechargeCenterController {
  readonly scope = new Scope();
  readonly packages = new Loaded(getActivePackages);
  private selectedId: number | undefined = undefined;

  constructor() {
    makeAutoObservable(this);
  }

  get firstRecharge(): RechargePackage | undefined {
    return this.packages.value?.find(({ isFirst }) => isFirst);
  }

  get dailyPackages(): readonly RechargePackage[] {
    return this.packages.value?.filter(({ isFirst }) => !isFirst) ?? [];
  }

  get selected(): RechargePackage | undefined {
    return this.packages.value?.find(({ ruleId }) => ruleId === this.selectedId);
  }

  onOpen(): void {
    this.refresh();
    this.scope.add(session.onPersonChange(() => void this.packages.refresh()));
    this.scope.add(
      reaction(
        () => orderTracker.settledCount,
        () => void this.packages.refresh(),
      ),
    );
  }

  refresh(): void {
    void ownBalance.refresh();
    void this.packages.refresh();
  }

  select(chosen?: RechargePackage): void {
    this.selectedId = chosen?.ruleId;
  }

  async pay(): Promise<void> {
    const { selected } = this;
    if (!selected) return CustomSnackBar.showNotice("提示", "请选择充值金额");
    // The selected package may not exist any more.
    if (!(await buyPoints(selected))) return this.packages.refresh();
    // Some servers go on listing the first recharge once it is bought.
    if (selected.isFirst) this.select();
  }
}
