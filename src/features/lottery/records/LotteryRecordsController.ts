import { getLotteryRecords, type LotteryRecord } from "../../../api/lottery";
import { session } from "../../../api/Session";
import { PagedList } from "../../../kernel/PagedList";
import { Scope } from "../../../kernel/Scope";

const SIZE = 20;

/** All that the person has ever drawn. */
export class LotteryRecordsController {
  readonly scope = new Scope();
  readonly records = new PagedList<LotteryRecord>((page) => getLotteryRecords(page, SIZE));

  onOpen(): void {
    this.load();
    this.scope.add(session.onPersonChange(() => this.load()));
  }

  private load(): void {
    this.records.clear();
    if (session.isAuthenticated) void this.records.refresh();
  }
}
