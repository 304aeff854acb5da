import { makeAutoObservable, observableRef } from "mobx";
import { getUserAssets, type UserAsset } from "../../api/assets";
import { PagedList } from "../../kernel/PagedList";
import type { AssetsVisit } from "../../posts/pickAssets";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

/** Lets a person choose among the works that they had generated. */
export class AssetPickerController {
  readonly assets: PagedList<UserAsset>;
  /** In the order of choosing. */
  chosen: readonly UserAsset[] = [];
  readonly #most: number;

  constructor({ maxSelection, pickerAssetFilter }: AssetsVisit) {
    this.#most = maxSelection;
    this.assets = new PagedList((page) => getUserAssets(page, pickerAssetFilter));
    makeAutoObservable(this, { assets: false, chosen: observableRef }, { autoBind: true });
  }

  onOpen(): void {
    void this.assets.refresh();
  }

  /** Where only one can be chosen, another takes its place. */
  toggle(asset: UserAsset): void {
    const others = this.chosen.filter(({ id }) => id !== asset.id);
    if (others.length < this.chosen.length) this.chosen = others;
    else if (this.#most === 1) this.chosen = [asset];
    else if (others.length < this.#most) this.chosen = [...others, asset];
    else CustomSnackBar.showNotice("提示", `最多只能选择${this.#most}个资源`);
  }
}
