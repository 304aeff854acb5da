/*
 * Runs the page of a person's works, both for browsing and tidying and as a picker for other
 * pages. Each tab has its own paged list, while one selection is shared by all tabs. Taps and long
 * presses become opening or selecting, depending on whether the selection is on. After onOpen, the
 * visible list is caught up at intervals, and a change of person empties everything and starts
 * again. In a picker the selection is on throughout; elsewhere it comes and goes.
 */
import { makeAutoObservable, when } from "mobx";
import { type AssetType, deleteAsset, getUserAssets, type UserAsset } from "../../api/assets";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { PagedList } from "../../kernel/PagedList";
import { Scope } from "../../kernel/Scope";
import { Selection } from "../../kernel/Selection";
import { fetchFile } from "../../media/downloadFile";
import { endingOfAddress } from "../../media/endingOfAddress";
import { saveAllToDevice } from "../../media/saveToDevice";
import { appLifecycle } from "../../platform/appLifecycle";
import type { AssetsVisit } from "../../posts/publish/pickAssets";
import { postDrafts } from "../../saved/postDrafts";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { deleteSelected } from "../../ui/deleteSelected";
import { showLoading } from "../../ui/showLoading";

interface Tab {
  readonly title: string;
  readonly type?: AssetType;
}

const TABS: readonly Tab[] = [
  { title: "全部" },
  { title: "图片", type: "image" },
  { title: "视频", type: "video" },
];

const LOOK_MS = 5000;

/**
 * Two pictures and a video give “2 张图片、1 段视频”. A kind with no works yields false, which the filter
 * drops.
 */
function questionAbout(assets: readonly UserAsset[]) {
  const videos = assets.filter(({ assetType }) => assetType === "video").length;
  const pictures = assets.length - videos;
  const counts = [pictures > 0 && `${pictures} 张图片`, videos > 0 && `${videos} 段视频`];
  const loss = assets.some(isInDraft) ? "，草稿中用到的也可能丢失" : "";
  return {
    title: "确认删除",
    text: `${counts.filter(Boolean).join("、")}删除后，此操作不可恢复${loss}`,
    confirmLabel: "确定",
  };
}

/**
 * A draft uses a work if one of its media items has exactly the work's address as its path.
 */
const isInDraft = ({ assetUrl }: UserAsset) =>
  postDrafts
    .latestFirst()
    .some(({ media_items }) => media_items.some(({ file_path }) => file_path === assetUrl));

export class AssetsController {
  readonly scope = new Scope();
  readonly isPicker: boolean;
  readonly tabs: readonly (Tab & { readonly list: PagedList<UserAsset> })[];
  index = 0;
  readonly selection: Selection<UserAsset>;

  readonly #highlightId: string | null | undefined;
  readonly #onOpenAsset: (asset: UserAsset) => void;
  #isCovered = false;

  constructor(visit: AssetsVisit, onOpenAsset: (asset: UserAsset) => void) {
    const { maxSelection = Infinity, pickerAssetFilter, highlightId } = visit;
    this.isPicker = visit.isPickerMode ?? false;
    this.selection = new Selection(maxSelection);
    if (this.isPicker) this.selection.start();
    this.#highlightId = highlightId;
    this.#onOpenAsset = onOpenAsset;
    // A filter leaves just the tab of that type, so index 0 is then 图片 or 视频 instead of 全部.
    // toggle() relies on this to learn which type is allowed.
    this.tabs = TABS.filter(({ type }) => !pickerAssetFilter || type === pickerAssetFilter).map(
      (tab) => ({ ...tab, list: new PagedList((page) => getUserAssets(page, tab.type)) }),
    );
    makeAutoObservable(this, { tabs: false });
  }

  onOpen(): void {
    session.requireLogin();
    this.scope.add(session.onPersonChange(() => this.startAnew()));
    // The timer keeps running while the page is covered or the app is in the background, but those
    // turns are skipped.
    this.scope.every(LOOK_MS, () => {
      if (!this.#isCovered && appLifecycle.state === "resumed") this.catchUp();
    });
    this.show(this.index);
    const { signal } = this.scope;
    // Opens the highlighted work once it turns up in the first tab's loaded items. Without a
    // highlightId nothing matches, and the wait lasts until the scope's signal ends it.
    bestEffort(when(() => this.highlighted !== undefined, { signal }).then(() => this.openFirst()));
  }

  show(index: number): void {
    if (!this.isPicker) this.selection.end();
    this.index = index;
    this.catchUp();
  }

  /**
   * While works are being tidied the list isn't caught up, so that it doesn't change under the
   * person's selection. A picker still gets new works.
   */
  catchUp(): void {
    const isTidying = this.selection.isOn && !this.isPicker;
    if (session.isAuthenticated && !isTidying) void this.tabs[this.index]!.list.catchUp();
  }

  cover(): void {
    this.#isCovered = true;
  }

  uncover(): void {
    this.#isCovered = false;
  }

  tap(asset: UserAsset): void {
    if (this.selection.isOn) this.toggle(asset);
    else this.#onOpenAsset(asset);
  }

  /**
   * The first press turns the selection on; further presses add to it or take away from it.
   */
  press(asset: UserAsset): void {
    this.selection.start();
    this.toggle(asset);
  }

  delete(): Promise<void> {
    return deleteSelected(this.selection, questionAbout, async (assets, once) => {
      // Each work is forgotten as soon as it is deleted. If a later one fails, the selection holds
      // exactly those that are still to be deleted.
      for (const { id } of assets) {
        await deleteAsset(id, once);
        this.forget(id);
      }
    });
  }

  /**
   * Works are fetched one after another, and a failed one is counted without stopping the rest.
   * With 3 selected and 1 failing, the message is “下载完成: 成功 2, 失败 1”. The cover goes and the
   * selection ends before the files are handed to the device.
   */
  download(): Promise<void> {
    return this.selection.use(async (assets) => {
      const uncover = showLoading("正在下载");
      const files: File[] = [];
      for (const asset of assets) {
        const file = await fetchAsset(asset);
        if (file) files.push(file);
      }
      uncover();
      this.selection.end();
      const failures = assets.length - files.length;
      const isSaved = files.length === 0 || (await saveAllToDevice(files));
      const successes = `下载完成: 成功 ${files.length}`;
      if (failures > 0) CustomSnackBar.showCenterToast(`${successes}, 失败 ${failures}`);
      else if (isSaved) CustomSnackBar.showCenterToast(successes);
    });
  }

  /**
   * The type is checked before the limit, so a work of the wrong type never takes up a place. The
   * selection's own toggle returns false when it is full.
   */
  private toggle(asset: UserAsset): void {
    const { selection } = this;
    const { type, title } = this.tabs[0]!;
    // `type` is set if only one type of work may be picked.
    if (type && asset.assetType !== type)
      CustomSnackBar.showNotice("提示", `该活动仅支持选择${title}`);
    else if (!selection.toggle(asset))
      CustomSnackBar.showNotice("提示", `最多只能选择${selection.most}个资源`);
  }

  /**
   * The same work can be in 全部 and in the tab of its type, so it is removed from every list.
   */
  private forget(id: string): void {
    for (const { list } of this.tabs) list.remove(id);
    this.selection.drop(id);
  }

  private get highlighted(): UserAsset | undefined {
    return this.tabs[0]!.list.items.find(({ id }) => id === this.#highlightId);
  }

  /**
   * The promise continues a moment after the work was found, so it is looked up again in case the
   * list has changed.
   */
  private openFirst(): void {
    if (this.highlighted) this.#onOpenAsset(this.highlighted);
  }

  /**
   * Ending and restarting empties a picker's selection but leaves it on. The lists are cleared
   * before show() asks for the new person's works.
   */
  private startAnew(): void {
    this.selection.end();
    if (this.isPicker) this.selection.start();
    for (const { list } of this.tabs) list.clear();
    this.show(this.index);
  }
}

/**
 * Gives undefined when fetching fails, which download() counts as a failure. In the name,
 * characters other than letters, digits, underscores and hyphens become underscores, so an id
 * “a/1” appears as “a_1”.
 */
async function fetchAsset(asset: UserAsset): Promise<File | undefined> {
  const { id, assetType, assetUrl, displayUrl } = asset;
  const url = assetUrl || displayUrl;
  const ending = endingOfAddress(url, assetType === "video" ? ".mp4" : ".png");
  const name = `nimbo_${id.replaceAll(/[^\w-]/g, "_")}${ending}`;
  const content = await fetchFile(url).catch(() => undefined);
  return content && new File([content], name, { type: content.type });
}
