/*
 * Holds the loading state of the script list and opens the pages that lead on from it. The scripts
 * themselves are not copied here: they are read from listScripts() each time, and load() only
 * fills the store behind them and records how that went.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { keptScripts } from "../../../saved/keptScripts";
import { type ListedScript, listScripts } from "../../../scripts/listScripts";
import { productionPage, scriptPage } from "../../../scripts/scriptPages";
import { marketScriptPage } from "../../../services/market/marketScriptPage";
import { ActionSheet } from "../../../ui/ActionSheet";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { missingForProduction } from "../missingForProduction";

export class ScriptListController {
  /**
   * With scripts at hand the list counts as ready before the first load has ended.
   */
  state: "loading" | "ready" | "failed" = this.scripts.length > 0 ? "ready" : "loading";
  error: unknown = undefined;

  constructor() {
    // The error is kept as it is, since MobX would otherwise try to make its contents observable.
    makeAutoObservable(this, { error: observableRef });
  }

  get scripts(): readonly ListedScript[] {
    return listScripts();
  }

  onOpen(): void {
    void this.load();
  }

  /**
   * Catches its own failure, so callers needn't wait for it. It doesn't enter "loading", which
   * keeps a reload quiet; refresh() does.
   */
  async load(): Promise<void> {
    try {
      await keptScripts.load();
      this.enter("ready");
    } catch (error) {
      this.enter("failed", error);
    }
  }

  /**
   * An arrow function, because the page hands it on without its object.
   */
  refresh = (): Promise<void> => {
    this.enter("loading");
    return this.load();
  };

  create(): void {
    void scriptPage.open({});
  }

  async open(script: ListedScript): Promise<void> {
    // Without episodes there is nothing to produce, so the choice is skipped.
    if (script.episodeCount === 0) return this.edit(script);
    const choices = [
      { label: "编辑剧本", value: () => this.edit(script) },
      { label: "后期制作", value: () => produce(script) },
    ];
    const title = `剧本 "${script.title || "未命名剧本"}"\n请选择您要进行的操作：`;
    const go = await ActionSheet.show(choices, title);
    // Nothing happens if the sheet closes without a choice.
    go?.();
  }

  edit({ id }: ListedScript): void {
    void scriptPage.open({ projectId: id });
  }

  openOffer(scriptId: string): void {
    void marketScriptPage.open({ scriptId });
  }

  /**
   * Leaving out the error clears the one before, so a stale failure can't outlast its state.
   */
  private enter(state: ScriptListController["state"], error?: unknown): void {
    this.state = state;
    this.error = error;
  }
}

async function produce(script: ListedScript): Promise<void> {
  const missing = missingForProduction(script);
  if (missing) return CustomSnackBar.showCenterToast(missing);
  await productionPage.open({ projectId: script.id });
}
