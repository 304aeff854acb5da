/*
 * Loads the signed-in person's lottery records page by page, and starts over when the person
 * changes.
 */
import { getLotteryRecords, type LotteryRecord } from "../../../api/lottery";
import { session } from "../../../api/Session";
import { PagedList } from "../../../kernel/PagedList";
import { Scope } from "../../../kernel/Scope";

const SIZE = 20;

export class LotteryRecordsController {
  readonly scope = new Scope();
  readonly records = new PagedList<LotteryRecord>((page) => getLotteryRecords(page, SIZE));

  onOpen(): void {
    this.show();
    this.scope.add(session.onPersonChange(() => this.changePerson()));
  }

  show(): void {
    // Signed out, it loads nothing.
    if (session.isAuthenticated) void this.records.catchUp();
  }

  private changePerson(): void {
    // Cleared first, so the last person's records don't stay in view.
    this.records.clear();
    this.show();
  }
}
