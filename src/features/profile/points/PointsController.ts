import { makeAutoObservable } from "mobx";
import { getPointsRecord, type PointRecord, RecordType } from "../../../api/points";
import { session } from "../../../api/Session";
import { getAvailableQuotaPoints } from "../../../api/users";
import { PagedList } from "../../../kernel/PagedList";
import { Scope } from "../../../kernel/Scope";

const SIZE = 10;

const recordsOf = (type?: RecordType) =>
  new PagedList<PointRecord>((page) => getPointsRecord(page, SIZE, type));

/** What became of the person's points. */
export class PointsController {
  readonly scope = new Scope();
  readonly tabs = [
    { title: "全部", records: recordsOf() },
    { title: "获得", records: recordsOf(RecordType.earn) },
    { title: "消耗", records: recordsOf(RecordType.consume) },
  ];
  index = 0;

  /** `balance` is what the opener knows; none until the server has told. */
  constructor(public balance?: number) {
    makeAutoObservable(this, { scope: false, tabs: false });
  }

  onOpen(): void {
    this.selectTab(this.index);
    void this.refreshBalance();
    this.scope.add(session.onPersonChange(() => this.changePerson()));
  }

  /** A list that has nothing yet tries again. */
  selectTab(index: number): void {
    this.index = index;
    const { records } = this.tabs[index]!;
    if (records.items.length === 0) void records.refresh();
  }

  async refresh(): Promise<void> {
    await Promise.all([this.refreshBalance(), this.tabs[this.index]!.records.refresh()]);
  }

  private async refreshBalance(): Promise<void> {
    const ownerId = session.currentUser?.id;
    const balance = await getAvailableQuotaPoints().catch(() => this.balance);
    if (ownerId === session.currentUser?.id) this.takeBalance(balance);
  }

  private takeBalance(balance: number | undefined): void {
    this.balance = balance;
  }

  private changePerson(): void {
    this.balance = undefined;
    for (const { records } of this.tabs) records.clear();
    if (session.isAuthenticated) void this.refresh();
  }
}
