/*
 * Holds the state behind a person's records of one currency: one paged list for each tab, and the
 * index of the tab shown. Lists load only when their tab is selected while somebody is signed in.
 * `onOpen` loads the first one and then follows changes of person and balance until `scope` ends.
 */
import { makeAutoObservable, reaction } from "mobx";
import {
  getKnowledgeRecord,
  getPointsRecord,
  type PointRecord,
  RecordType,
} from "../../api/points";
import { session } from "../../api/Session";
import { PagedList } from "../../kernel/PagedList";
import { Scope } from "../../kernel/Scope";
import { type Currency, ownBalance } from "../ownBalance";

const SIZE = 20;

const FETCH = { points: getPointsRecord, knowledge: getKnowledgeRecord };

/**
 * An undefined type asks for records of all types.
 */
const KINDS = {
  all: { title: "全部", type: undefined },
  recharge: { title: "充值", type: RecordType.recharge },
  earn: { title: "获得", type: RecordType.earn },
  consume: { title: "消耗", type: RecordType.consume },
};

export class RecordsController {
  readonly scope = new Scope();
  readonly tabs: readonly { title: string; records: PagedList<PointRecord> }[];
  index = 0;

  constructor(
    readonly currency: Currency,
    kinds: readonly (keyof typeof KINDS)[],
  ) {
    this.tabs = kinds.map((kind) => {
      const { title, type } = KINDS[kind];
      return { title, records: new PagedList((page) => FETCH[currency](page, SIZE, type)) };
    });
    // `tabs` is set once and left out, so MobX doesn't turn the array and its entries into
    // observable copies.
    makeAutoObservable(this, { tabs: false });
  }

  onOpen(): void {
    this.show();
    this.scope.add(session.onPersonChange(() => this.changePerson()));
    // A step from or to undefined is ignored: it means that the balance was loaded or cleared, not
    // that an amount changed.
    this.scope.add(
      reaction(
        () => ownBalance[this.currency],
        (amount, former) => {
          // A changed balance usually means that there is a new record.
          if (amount !== undefined && former !== undefined) this.selectTab(this.index);
        },
      ),
    );
  }

  show(): void {
    void ownBalance.refresh();
    this.selectTab(this.index);
  }

  selectTab(index: number): void {
    this.index = index;
    // The index is kept even when nobody is signed in, so a later login loads the tab that is
    // showing.
    if (session.isAuthenticated) void this.tabs[index]!.records.catchUp();
  }

  async refresh(): Promise<void> {
    await Promise.all([ownBalance.refresh(), this.tabs[this.index]!.records.refresh()]);
  }

  private changePerson(): void {
    // Empties every tab, not just the shown one, or a later switch could reveal the former
    // person's records.
    for (const { records } of this.tabs) records.clear();
    this.show();
  }
}
