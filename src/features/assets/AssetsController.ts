import { makeAutoObservable, observableRef, when } from "mobx";
import { ApiError, messageOf } from "../../api/ApiError";
import { type AssetType, deleteAsset, getUserAssets, type UserAsset } from "../../api/assets";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { PagedList } from "../../kernel/PagedList";
import { Scope } from "../../kernel/Scope";
import type { AssetsVisit } from "../../posts/publish/pickAssets";
import { confirm } from "../../ui/confirm";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { showLoading } from "../../ui/showLoading";
import { downloadAsset } from "./downloadAsset";

interface Tab {
  readonly title: string;
  readonly type?: AssetType;
}

const TABS: readonly Tab[] = [
  { title: "全部" },
  { title: "图片", type: "image" },
  { title: "视频", type: "video" },
];

const DELETION = {
  title: "确认删除",
  text: "资产删除后，此操作不可恢复",
  confirmLabel: "确定",
};

/** What the signed-in person had generated: to look at and tidy up or, for another page, to choose from. */
export class AssetsController {
  readonly scope = new Scope();
  readonly isPicker: boolean;
  /** How many may be chosen. */
  readonly most: number;
  readonly tabs: readonly (Tab & { readonly list: PagedList<UserAsset> })[];
  index = 0;
  isSelecting: boolean;
  /** In the order of choosing. */
  selected: readonly UserAsset[] = [];

  readonly #highlightId: string | null | undefined;
  readonly #onOpenAsset: (asset: UserAsset) => void;

  constructor(visit: AssetsVisit, onOpenAsset: (asset: UserAsset) => void) {
    const { maxSelection = Infinity, pickerAssetFilter, highlightId } = visit;
    this.isPicker = visit.isPickerMode ?? false;
    this.isSelecting = this.isPicker;
    this.most = maxSelection;
    this.#highlightId = highlightId;
    this.#onOpenAsset = onOpenAsset;
    this.tabs = TABS.filter(({ type }) => !pickerAssetFilter || type === pickerAssetFilter).map(
      (tab) => ({ ...tab, list: new PagedList((page) => getUserAssets(page, tab.type)) }),
    );
    makeAutoObservable(this, {
      scope: false,
      tabs: false,
      selected: observableRef,
    });
  }

  onOpen(): void {
    session.requireLogin();
    this.scope.add(session.onPersonChange(() => this.startAnew()));
    this.show(this.index);
    const { signal } = this.scope;
    bestEffort(when(() => this.highlighted !== undefined, { signal }).then(() => this.openFirst()));
  }

  show(index: number): void {
    if (!this.isPicker) this.endSelecting();
    this.index = index;
    const { list } = this.tabs[index]!;
    if (list.state === "new" && session.isAuthenticated) void list.refresh();
  }

  /** A tap looks at a work or, while some are being chosen, chooses it. */
  tap(asset: UserAsset): void {
    if (this.isSelecting) this.toggle(asset);
    else this.#onOpenAsset(asset);
  }

  /** A long press. */
  press(asset: UserAsset): void {
    this.isSelecting = true;
    this.toggle(asset);
  }

  toggleSelecting(): void {
    if (this.isSelecting) this.endSelecting();
    else this.isSelecting = true;
  }

  isSelected({ id }: UserAsset): boolean {
    return this.selected.some((asset) => asset.id === id);
  }

  async delete(): Promise<void> {
    if (this.selected.length === 0 || !(await confirm(DELETION))) return;
    const uncover = showLoading("正在删除");
    try {
      for (const { id } of this.selected) {
        await deleteAsset(id).catch(unlessGone);
        this.forget(id);
      }
      this.endSelecting();
      CustomSnackBar.showCenterToast("删除成功");
    } catch (failure) {
      CustomSnackBar.showCenterToast(`删除失败: ${messageOf(failure)}`);
    } finally {
      uncover();
    }
  }

  async download(): Promise<void> {
    const assets = this.selected;
    if (assets.length === 0) return;
    const uncover = showLoading("正在下载");
    let failures = 0;
    for (const asset of assets) if (!(await downloadAsset(asset))) failures++;
    uncover();
    this.endSelecting();
    const successes = `下载完成: 成功 ${assets.length - failures}`;
    CustomSnackBar.showCenterToast(failures ? `${successes}, 失败 ${failures}` : successes);
  }

  /** Where only one can be chosen, another takes its place. */
  private toggle(asset: UserAsset): void {
    const others = this.selected.filter(({ id }) => id !== asset.id);
    if (others.length < this.selected.length) this.selected = others;
    else if (this.most === 1) this.selected = [asset];
    else if (others.length < this.most) this.selected = [...others, asset];
    else CustomSnackBar.showNotice("提示", `最多只能选择${this.most}个资源`);
  }

  private endSelecting(): void {
    this.isSelecting = false;
    this.selected = [];
  }

  private forget(id: string): void {
    for (const { list } of this.tabs) list.remove(id);
    this.selected = this.selected.filter((asset) => asset.id !== id);
  }

  /** The work that a message speaks of, once it is among those loaded. */
  private get highlighted(): UserAsset | undefined {
    return this.tabs[0]!.list.items.find(({ id }) => id === this.#highlightId);
  }

  private openFirst(): void {
    if (this.highlighted) this.#onOpenAsset(this.highlighted);
  }

  /** Somebody else looks at the page now, or nobody. */
  private startAnew(): void {
    this.selected = [];
    for (const { list } of this.tabs) list.clear();
    this.show(this.index);
  }
}

/** Another device was quicker. */
function unlessGone(failure: unknown): void {
  if (!(failure instanceof ApiError && failure.status === 404)) throw failure;
}
