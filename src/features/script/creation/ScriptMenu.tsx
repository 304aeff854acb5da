import { observer } from "mobx-react-lite";
import { ApiError, messageOf, passIfGone } from "../../../api/ApiError";
import { deleteScript } from "../../../api/scriptMarket";
import { deleteProject, getOfferId, unsavedScript } from "../../../api/scripts/projects";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { Decision } from "../../../kernel/Decision";
import { usePage } from "../../../kernel/PageContext";
import type { PageEntry } from "../../../kernel/PageEntry";
import { pages } from "../../../kernel/PageStack";
import { exportScript } from "../../../scripts/export/exportScript";
import { describeLosses, lossesBetween } from "../../../scripts/losses";
import { offerPage } from "../../../scripts/offerPage";
import { scriptPage } from "../../../scripts/scriptPages";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { ActionSheet } from "../../../ui/ActionSheet";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { decide } from "../../../ui/decide";
import { Icon } from "../../../ui/Icon";
import type { Question } from "../../../ui/QuestionDialog";
import { showLoading } from "../../../ui/showLoading";
import { saveAndTell } from "./saveAndTell";
import type { ScriptCreationController, Studio } from "./ScriptCreationController";
import { isBegun } from "./scriptProgress";

interface Props {
  creation: ScriptCreationController;
  studio: Studio;
}

/** What can be done with the script as a whole. */
export const ScriptMenu = observer(({ creation, studio: { work } }: Props) => {
  const page = usePage();
  const { script } = work;

  async function choose() {
    const act = await ActionSheet.show([
      { label: "新建剧本", value: () => pages.replace(page, scriptPage.to({}).location) },
      { label: "我的剧本", value: () => void pages.open("/script/list") },
      ...(isBegun(script)
        ? [
            { label: "保存", value: () => void save(work) },
            { label: "导出剧本", value: () => void exportScript(work.script) },
          ]
        : []),
      ...(creation.isUntouched
        ? []
        : [{ label: "删除剧本", value: () => void remove(work, page) }]),
    ]);
    act?.();
  }

  return (
    <>
      <button
        type="button"
        aria-label="上传到剧本市场"
        title="上传到剧本市场"
        disabled={!isBegun(script)}
        onClick={() => void offerPage.open({ scriptId: script.id })}
      >
        <Icon name="share" size={22} />
      </button>
      <button type="button" aria-label="更多" onClick={() => void choose()}>
        <Icon name="more" />
      </button>
    </>
  );
});

const save = (work: ScriptWork) =>
  saveAndTell(work, {
    saved: "剧本已完全保存并同步到后端（项目/剧集/场景/剧本）",
    failed: "保存剧本失败：",
  });

async function remove(work: ScriptWork, page: PageEntry): Promise<void> {
  const { id } = work.script;
  try {
    const endWait = showLoading("正在查看剧本...");
    // Another device may have filled it, or put it on offer, since this page was opened.
    const look = Promise.all([getOfferId(id), work.catchUp()]);
    const [offerId] = await look.finally(endWait);
    const decision = await decide(questionBefore(work.script, offerId));
    if (!decision) return;

    if (offerId) await deleteScript(offerId).catch(passIfGone);
    const wasOnServer = await deleteOnServer(id, decision);
    await work.forget();
    CustomSnackBar.showCenterToast(wasOnServer ? "剧本已同步删除" : "剧本已删除（仅本地删除）");
    pages.remove(page);
  } catch (failure) {
    CustomSnackBar.showCenterToast(`删除失败：${messageOf(failure)}`);
  }
}

function questionBefore(script: ScriptModel, offerId: string | undefined): Question {
  const losses = lossesBetween(script, unsavedScript(script.id).script);
  const text = [
    `确定要删除"${script.title || "未命名剧本"}"吗？此操作无法撤销。`,
    ...(losses.size > 0 ? [`会失去 ${describeLosses(losses)}。`] : []),
    ...(offerId ? ["它也会从剧本市场下架，已购买的人可以继续使用。"] : []),
  ];
  return { title: "删除剧本", text: text.join("\n"), confirmLabel: "删除" };
}

/** Gives whether the server had it. */
async function deleteOnServer(id: string, decision: Decision): Promise<boolean> {
  try {
    await deleteProject(id, decision);
    return true;
  } catch (failure) {
    if (failure instanceof ApiError && failure.status === 404) return false;
    throw failure;
  }
}
