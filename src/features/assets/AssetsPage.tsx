/*
 * Lays out the page of works: a title bar, chips for the type, a swipeable list for each tab and,
 * while selecting, a row of actions. The AssetsController holds the state, and the chips and the
 * pager both go through its show(), which keeps them on the same tab. In a picker the one action
 * closes the page with the selected works; otherwise the actions download or delete them. A tap
 * outside a selection opens the work on the result page.
 */
import { observer } from "mobx-react-lite";
import type { UserAsset } from "../../api/assets";
import { plainPrompt } from "../../generation/recipe";
import { resultPage } from "../../generation/resultPage";
import {
  useBackStep,
  usePage,
  usePageController,
  usePageEvents,
  useReturn,
} from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { AssetsVisit } from "../../posts/publish/pickAssets";
import { ChoiceChips } from "../../ui/form/ChoiceChips";
import { GradientButton } from "../../ui/GradientButton";
import { SwipePager } from "../../ui/SwipePager";
import { TitleBar } from "../../ui/TitleBar";
import { AssetList } from "./AssetList";
import { AssetsController } from "./AssetsController";
import styles from "./AssetsPage.module.css";

export const AssetsPage = observer((visit: AssetsVisit) => {
  const assets = usePageController(
    () => new AssetsController(visit, (asset) => void openAsset(asset)),
  );
  const { tabs, index, isPicker, selection } = assets;
  const isSelecting = selection.isOn;
  // A picker is selecting all the time, so this is what marks a selection that the person started
  // and can leave again.
  const isTidying = isSelecting && !isPicker;
  // While another page lies on top, the controller skips its regular look for new works.
  usePageEvents({ covered: () => assets.cover(), uncovered: () => assets.uncover() });
  // Catches up at once on return, without waiting for the next regular look.
  useReturn(() => assets.catchUp());
  // While tidying, going back first ends the selection. With undefined this page adds no step of
  // its own.
  useBackStep(isTidying ? () => selection.end() : undefined);

  // The chips are inert while tidying, because changing the tab would end the selection. They are
  // left out when a filter leaves a single tab.
  return (
    <main className={styles.page} data-selecting={isSelecting}>
      <TitleBar title={isTidying ? <Count assets={assets} /> : "我的资产"}>
        {!isPicker && (
          <button
            type="button"
            className={styles.action}
            onClick={() => (isSelecting ? selection.end() : selection.start())}
          >
            {isSelecting ? "取消" : "管理"}
          </button>
        )}
      </TitleBar>
      {tabs.length > 1 && (
        <div className={styles.tabs} inert={isTidying}>
          <ChoiceChips
            label="类型"
            options={tabs.map(({ title }, value) => ({ value, label: title }))}
            value={index}
            onChange={(value) => assets.show(value)}
          />
        </div>
      )}
      <div className={styles.lists}>
        <SwipePager
          index={index}
          onIndexChange={(value) => assets.show(value)}
          pages={tabs.map(({ title, list }) => ({
            key: title,
            build: () => <AssetList assets={assets} list={list} />,
          }))}
        />
      </div>
      {isSelecting && <Actions assets={assets} />}
    </main>
  );
});

interface Props {
  assets: AssetsController;
}

/**
 * Observes the selection by itself and shows how many works are selected, in place of the title.
 */
const Count = observer(({ assets }: Props) => (
  <>
    已选：<em className={styles.count}>{assets.selection.items.length}个</em>
  </>
));

const Actions = observer(({ assets }: Props) => {
  const page = usePage();
  const { isPicker, selection } = assets;
  const { items: selected, most } = selection;
  // With 2 works selected of at most 3 this is “（2/3）”; with none it is empty. Only the picker's
  // label uses it.
  const chosen = selected.length > 0 ? `（${selected.length}/${most}）` : "";
  // Each entry pairs a label with what it does. Removing the page with `selected` passes the works
  // back as the result of the visit.
  const actions: readonly [string, () => unknown][] = isPicker
    ? [[`确定${chosen}`, () => pages.remove(page, selected)]]
    : [
        ["下载", () => assets.download()],
        ["删除", () => assets.delete()],
      ];

  return (
    <footer className={styles.footer}>
      {actions.map(([label, act]) => (
        <GradientButton key={label} disabled={!selection.isUsable} onClick={() => void act()}>
          {label}
        </GradientButton>
      ))}
    </footer>
  );
});

function openAsset(asset: UserAsset): Promise<unknown> {
  const { assetType: kind, assetUrl, displayUrl, thumbnailUrl, description } = asset;
  // The defaults apply to undefined alone, so an empty prompt stays empty and isn't replaced by
  // the description. A work without generation parameters gets its description as the prompt and
  // an empty recipe.
  const { prompt = description ?? "", raw = {} } = asset.generationParams ?? {};
  // The result page takes a list of works, so the one work is wrapped in an array. The generation
  // type is derived from the kind alone: a video opens as text_to_video and anything else as
  // ai_photo.
  return resultPage.open({
    kind,
    works: [{ url: assetUrl || displayUrl, thumbnailUrl }],
    prompt: plainPrompt(prompt),
    recipe: raw,
    generationType: kind === "video" ? "text_to_video" : "ai_photo",
    isFromAssets: true,
  });
}
