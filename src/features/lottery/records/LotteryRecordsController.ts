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
    void this.records.refresh();
    this.scope.add(session.onPersonChange(() => void this.records.restart()));
  }
}
