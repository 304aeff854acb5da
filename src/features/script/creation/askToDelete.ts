/*
 * Deletes a script once the person has agreed, along with its offers on the market. It catches up
 * first, so that the question tells what the current script would lose, then withdraws the offers,
 * deletes the project and forgets the local work. The result is true after a deletion, and false
 * after a refusal or a failure, which a toast explains.
 */
import { messageOf, outcomeIn } from "../../../api/ApiError";
import { deleteScript as withdraw, type ScriptMarketItem } from "../../../api/scriptMarket";
import { deleteProject } from "../../../api/scripts/projects";
import { ScriptModel } from "../../../api/scripts/ScriptModel";
import { describeLosses, lossesBetween } from "../../../scripts/losses";
import { findOffers } from "../../../scripts/scriptOffers";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { decide } from "../../../ui/decide";
import { showLoading } from "../../../ui/showLoading";

type Offers = readonly ScriptMarketItem[];

export async function askToDelete(work: ScriptWork): Promise<boolean> {
  let problem = "删除失败";
  try {
    const offers = await whileCovered("正在查询剧本...", async () => {
      await work.catchUp();
      return findOffers(work.script.id);
    });
    const once = await decide(questionAbout(work.script, offers));
    if (!once) return false;

    await whileCovered("正在删除剧本...", async () => {
      // Withdraws the offers first. If that fails, the script isn't deleted either.
      for (const { id } of offers) await withdraw(id, once);
      // From here on a failure leaves the script without its offers, and the toast in `catch` has
      // to say so.
      if (offers.length > 0) problem = "剧本已从市场下架，但删除失败";
      const wasOnServer = await deleteProject(work.script.id, once);
      await work.forget();
      CustomSnackBar.showCenterToast(wasOnServer ? "剧本已同步删除" : "剧本已删除（仅本地删除）");
    });
    return true;
  } catch (failure) {
    CustomSnackBar.showCenterToast(outcomeIn(failure) ?? `${problem}：${messageOf(failure)}`);
    return false;
  }
}

function questionAbout(script: ScriptModel, offers: Offers) {
  // Compared with an empty script of the same id, everything in it counts as a loss.
  const losses = describeLosses(lossesBetween(script, new ScriptModel({ id: script.id })));
  const lines = [
    `确定要删除"${script.title || "未命名剧本"}"吗？此操作无法撤销。`,
    losses && `会失去 ${losses}。`,
    offers.length > 0 && "它会同时从剧本市场下架，已购买的用户仍可使用。",
  ];
  return { title: "删除剧本", text: lines.filter(Boolean).join("\n"), confirmLabel: "删除" };
}

async function whileCovered<Result>(text: string, work: () => Promise<Result>): Promise<Result> {
  const uncover = showLoading(text);
  try {
    // Without `await`, `finally` would take the cover away before the work is done.
    return await work();
  } finally {
    uncover();
  }
}
