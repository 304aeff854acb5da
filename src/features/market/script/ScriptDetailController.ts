/*
 * Holds the state of one market script's page and carries out what the person can do there: put it
 * into the cart, import it, delete it. The script passed in by the opener bridges the time until
 * the details arrive. Each deed runs through one shared queue of deeds, so repeated clicks don't
 * repeat it. Work that outlasts a wait checks who is signed in, or whether the page is still open,
 * before it touches the state.
 */
import { makeAutoObservable } from "mobx";
import { ApiError, isGone, outcomeIn } from "../../../api/ApiError";
import {
  deleteScript,
  downloadScript,
  fetchScriptDetail,
  type ScriptMarketItem,
} from "../../../api/scriptMarket";
import { session } from "../../../api/Session";
import { Loaded } from "../../../kernel/Loaded";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { pages } from "../../../kernel/PageStack";
import { pause } from "../../../kernel/pause";
import { Scope } from "../../../kernel/Scope";
import { createScriptCartItem } from "../../../saved/CartController";
import {
  createScriptFromMarket,
  type ImportedScript,
} from "../../../scripts/createScriptFromMarket";
import { scriptPage } from "../../../scripts/scriptPages";
import { addToCart } from "../../../services/market/addToCart";
import type { MarketScriptVisit } from "../../../services/market/marketScriptPage";
import { confirm } from "../../../ui/confirm";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { decide } from "../../../ui/decide";
import { UsernameDisplay } from "../../../ui/format/UsernameDisplay";
import { showLoading } from "../../../ui/showLoading";
import { followPurchases } from "../../../services/market/followPurchases";
import { type Tie, tieTo } from "../../../services/market/tieTo";
import { readPreview } from "./readPreview";

/** How long the page stays open after a deletion. */
const FAREWELL_MS = 500;

export class ScriptDetailController {
  readonly scope = new Scope();
  /** The script's id, once its author has deleted it. */
  result: string | undefined = undefined;
  /** The id of the person's own copy, once they have imported the script on this page. */
  importedId: string | undefined = undefined;

  /**
   * Shown until the details have loaded, so the page needn't start empty. It has no preview.
   */
  private known: ScriptMarketItem | undefined;
  /**
   * Shared by cart, import and deletion, so these can't overlap either.
   */
  readonly #deeds = new OneAtATime();
  readonly #detail;
  readonly #leave: () => void;

  constructor({ scriptId, known }: MarketScriptVisit, leave: () => void) {
    // Assigned before makeAutoObservable, which only picks up properties that exist by then. It
    // can't see the # fields at all.
    this.known = known;
    this.#detail = new Loaded(() => fetchScriptDetail(scriptId));
    this.#leave = leave;
    makeAutoObservable(this, { scope: false });
  }

  onOpen(): void {
    followPurchases(this.scope, {
      personChanged: () => this.startAnew(),
      // An item that leaves the cart may have been bought, which changes the tie.
      cartShrunk: () => void this.load(),
    });
    void this.load();
  }

  get script(): ScriptMarketItem | undefined {
    // Loaded details win over the script from the opener, which may be older.
    return this.#detail.value ?? this.known;
  }

  get preview() {
    // Undefined means "not loaded yet" to the page, even when the script itself is already known.
    const detail = this.#detail.value;
    return detail && readPreview(detail.scriptData);
  }

  /** Also set if the script was loaded but is gone by now. */
  get error(): unknown {
    const { value, error } = this.#detail;
    // A failed reload stays hidden while there are details to show. Without details, the error
    // shows even if the opener's script is known.
    return value && !isGone(error) ? undefined : error;
  }

  get tie(): Tie {
    // "new" is also the answer while there is no script at all.
    return this.script ? tieTo(this.script, "script") : "new";
  }

  load(): Promise<void> {
    return this.#detail.refresh();
  }

  addToCart(script: ScriptMarketItem): void {
    void this.#deeds.run(() => addToCart(createScriptCartItem(cartRecordOf(script))));
  }

  openCart(): void {
    void pages.open("/cart");
  }

  openImported(): void {
    void scriptPage.open({ projectId: this.importedId });
  }

  import(script: ScriptMarketItem): void {
    void this.#deeds.run(async () => {
      const { title } = script;
      const note =
        this.tie === "own"
          ? "作为作者，您可以将这个剧本导入到您的剧本创作库中进行管理和编辑。"
          : '导入后您可以在"我的剧本"中查看和编辑。';
      const text = `确定要将"${title}"导入到您的剧本库吗？\n${note}`;
      // Nothing has been started at this point, so a refusal needs no clean-up.
      if (!(await confirm({ title: "导入剧本", text, confirmLabel: "确定导入" }))) return;

      const endWait = showLoading("正在导入剧本...");
      // Read after the question and before the first request, then compared after each wait.
      const importer = session.currentUser?.id;
      const isStillHere = () => session.currentUser?.id === importer;
      try {
        const scriptData = await downloadScript(script.id);
        // If somebody else has signed in meanwhile, they may not have bought the script.
        if (!isStillHere()) return;
        // Thrown to reach the catch below, so that empty data doesn't become an empty script in
        // the person's library. The person sees the general notice, not this text.
        if (Object.keys(scriptData).length === 0) throw new ApiError("获取剧本数据失败");
        const imported = await createScriptFromMarket(script, scriptData);
        // The copy exists by now, but its id must not appear on the page of somebody who signed in
        // meanwhile.
        if (isStillHere()) this.finishImport(title, imported);
      } catch {
        CustomSnackBar.showNotice("导入失败", "导入剧本失败，请稍后重试");
      } finally {
        // Also runs on the early return above, so the loading display can't stay behind.
        endWait();
      }
    });
  }

  delete({ id, title }: ScriptMarketItem): void {
    void this.#deeds.run(async () => {
      const text = `确定要删除"${title}"吗？它会从市场下架，已购买的用户仍可使用。\n删除后将无法恢复，请谨慎操作。`;
      // Falsy if the person declines. Otherwise the value goes along with the request to delete.
      const once = await decide({ title: "删除剧本", text, confirmLabel: "确定删除" });
      if (!once) return;

      const endWait = showLoading("正在删除剧本...");
      try {
        await deleteScript(id, once);
      } catch (failure) {
        // If the failure carries an outcome to tell, that text is shown instead of the general
        // notice. Both returns skip the steps after the try, so the page stays open and result
        // stays undefined.
        const outcome = outcomeIn(failure);
        if (outcome) return CustomSnackBar.showCenterToast(outcome);
        return CustomSnackBar.showNotice("删除失败", "删除剧本失败，请稍后重试");
      } finally {
        endWait();
      }
      // The result has to be set before #leave closes the page.
      this.finishDeletion(id);
      CustomSnackBar.showCenterToast(`剧本"${title}"已成功删除`);
      await pause(FAREWELL_MS);
      this.#leave();
    });
  }

  /**
   * The old script and details were fetched for the previous person, including whether it was
   * bought. Dropping both empties the page until the new load is done.
   */
  private startAnew(): void {
    this.known = undefined;
    this.importedId = undefined;
    this.#detail.set(undefined);
    void this.load();
  }

  /**
   * Called after an await, where code no longer runs inside a MobX action. As a method it is one
   * itself. If the page was closed meanwhile, the import stands but nothing is announced.
   */
  private finishImport(title: string, { id, isSaved }: ImportedScript): void {
    if (this.scope.ended) return;
    this.importedId = id;
    CustomSnackBar.showCenterToast(importText(title, this.tie, isSaved));
  }

  /**
   * A method for the same reason as finishImport: the change happens after an await and needs an
   * action.
   */
  private finishDeletion(id: string): void {
    this.result = id;
  }
}

/**
 * An unsaved copy comes first: whoever imports it, they should learn that it is so far only on
 * this device.
 */
function importText(title: string, tie: Tie, isSaved: boolean): string {
  if (!isSaved) return `剧本"${title}"已导入到本机，打开后会继续同步`;
  return tie === "own"
    ? `您的剧本"${title}"已导入到创作库`
    : `剧本"${title}"已成功导入到您的剧本库`;
}

/**
 * The cart uses other names: genre becomes category, and the cover is passed as both coverImage
 * and imageUrl. The author is a display name made from the user id.
 */
const cartRecordOf = (script: ScriptMarketItem) => ({
  id: script.id,
  title: script.title,
  description: script.description,
  price: script.price,
  coverImage: script.coverImage,
  imageUrl: script.coverImage,
  author: UsernameDisplay.toFriendlyUsername(script.userId),
  category: script.genre,
  rating: script.rating,
  tags: script.tags,
});
