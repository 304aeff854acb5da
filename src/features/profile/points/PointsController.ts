/*
 * Keeps three lists of point records and loads just the selected one. A list that already has
 * records isn't loaded again when its tab is selected, only by `refresh`, which also renews the
 * balance.
 */
import { makeAutoObservable } from "mobx";
import { getPointsRecord, type PointRecord, RecordType } from "../../../api/points";
import { session } from "../../../api/Session";
import { PagedList } from "../../../kernel/PagedList";
import { Scope } from "../../../kernel/Scope";
import { ownBalance } from "../../../services/ownBalance";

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

  constructor() {
    makeAutoObservable(this, { tabs: false });
  }

  onOpen(): void {
    // Selecting the current tab again starts its first load.
    this.selectTab(this.index);
    void ownBalance.refresh();
    this.scope.add(session.onPersonChange(() => this.changePerson()));
  }

  /** A list that has nothing yet tries again. */
  selectTab(index: number): void {
    this.index = index;
    const { records } = this.tabs[index]!;
    if (session.isAuthenticated && records.items.length === 0) void records.refresh();
  }

  async refresh(): Promise<void> {
    await Promise.all([ownBalance.refresh(), this.tabs[this.index]!.records.refresh()]);
  }

  private changePerson(): void {
    // All lists may hold the former person's records, so all are emptied. Only the selected one is
    // reloaded at once, and the others load when they are selected.
    for (const { records } of this.tabs) records.clear();
    if (session.isAuthenticated) void this.refresh();
  }
}
