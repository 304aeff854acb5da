/*
 * Offers the actions for a whole script: a button for the script market, and a sheet for starting,
 * listing, saving, exporting and deleting. The sheet returns the chosen action as a function,
 * which `choose` then runs. What can be chosen depends on whether the script is begun and whether
 * the controller is untouched.
 */
import { observer } from "mobx-react-lite";
import { usePage } from "../../../kernel/PageContext";
import type { PageEntry } from "../../../kernel/PageEntry";
import { pages } from "../../../kernel/PageStack";
import { exportScript } from "../../../scripts/export/exportScript";
import { offerPage, scriptPage } from "../../../scripts/scriptPages";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { ActionSheet } from "../../../ui/ActionSheet";
import { Icon } from "../../../ui/Icon";
import { askToDelete } from "./askToDelete";
import { saveAndTell } from "./saveAndTell";
import type { ScriptCreationController, Studio } from "./ScriptCreationController";
import { isBegun } from "./scriptProgress";

interface Props {
  creation: ScriptCreationController;
  studio: Studio;
}

export const ScriptMenu = observer(({ creation, studio: { work } }: Props) => {
  const page = usePage();
  const { script } = work;

  async function choose() {
    const act = await ActionSheet.show([
      { label: "新建剧本", value: () => pages.replace(page, scriptPage.to({}).location) },
      { label: "我的剧本", value: () => void pages.open("/script/list") },
      { label: "保存", value: () => void save(work), isDisabled: !isBegun(script) },
      {
        label: "导出剧本",
        // The script is read when the action runs, so changes since rendering are exported too. A
        // script that isn't begun is passed as undefined.
        value: () => void exportScript(isBegun(script) ? work.script : undefined),
      },
      ...(creation.isUntouched
        ? []
        : [{ label: "删除剧本", value: () => void remove(work, page) }]),
    ]);
    // Closing the sheet without a choice leaves nothing to run.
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
  // The page goes once `askToDelete` confirms; otherwise the person stays on it.
  if (await askToDelete(work)) pages.remove(page);
}
