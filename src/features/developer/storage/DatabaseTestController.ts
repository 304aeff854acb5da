/*
 * Keeps the chosen box and a snapshot of its rows. Nothing follows the storage by itself: opening,
 * selecting, refreshing and a confirmed clearing each read the box again.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { GStorage } from "../../../storage/GStorage";
import { confirm } from "../../../ui/confirm";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type BoxName, readBox, type Row } from "./readBox";

export class DatabaseTestController {
  box: BoxName = "userInfo";
  rows: readonly Row[] = [];

  constructor() {
    makeAutoObservable(this, { rows: observableRef }, { autoBind: true });
  }

  onOpen(): void {
    this.load();
  }

  select(box: BoxName): void {
    this.box = box;
    this.load();
  }

  load(): void {
    this.rows = readBox(this.box);
  }

  async clear(): Promise<void> {
    // Taken before the dialog, so the box named in the question is the one cleared, even if the
    // selection changes meanwhile.
    const { box } = this;
    const text = `确定要清空 ${box} 数据库吗？此操作不可恢复。`;
    if (!(await confirm({ title: "确认清空", text, confirmLabel: "确定" }))) return;
    try {
      await GStorage[box].clear();
      CustomSnackBar.showCenterToast(`${box} 数据库已清空`);
    } catch (failure) {
      CustomSnackBar.showCenterToast(`清空失败: ${(failure as Error).message}`);
    }
    // Runs after a failure too, so the rows show what the box really holds.
    this.load();
  }
}
