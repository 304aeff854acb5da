import { makeAutoObservable, observableRef } from "mobx";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { changePart, findPart, type ScriptPart } from "../../../scripts/changePart";
import { addCharacter, addEpisode, addScene, removeParts } from "./scriptEdits";

/** What a field held before it was typed in. */
type Former = readonly [id: string, field: string, value: unknown];

/**
 * Changes by hand. Each stroke is in the script at once, and so on the phone; what was typed since
 * editing began can be taken back.
 */
export class ScriptEditor {
  isEditing = false;
  #former: Former[] = [];
  #added: readonly string[] = [];

  constructor(readonly work: ScriptWork) {
    makeAutoObservable(this, { work: observableRef });
  }

  begin(): void {
    this.isEditing = true;
    this.#former = [];
    this.#added = [];
  }

  change<Part extends ScriptPart>(part: Part, field: keyof Part & string, value: unknown): void {
    const { id } = part;
    if (!this.#former.some(([of, name]) => of === id && name === field))
      this.#former.push([id, field, part[field]]);
    this.#set(id, field, value);
  }

  isNewest(id: string): boolean {
    return this.#added.at(-1) === id;
  }

  /** Ends editing, and tells whether everything is with the server too. */
  async save(): Promise<boolean> {
    const isSaved = await this.work.save();
    if (isSaved) this.finish();
    return isSaved;
  }

  async confirm(): Promise<void> {
    this.finish();
    const isSaved = await this.work.save();
    CustomSnackBar.showCenterToast(
      isSaved ? "剧本内容已保存" : `已保存在手机上，未能同步到云端：${this.work.problem}`,
    );
  }

  /** Takes back what was typed. What was added stays. */
  cancel(): void {
    for (const [id, field, value] of this.#former) this.#set(id, field, value);
    this.finish();
  }

  /** Takes back everything since editing began. */
  discard(): void {
    const added = this.#added;
    this.cancel();
    if (added.length > 0) this.work.change((script) => removeParts(script, added));
  }

  addEpisode(): void {
    this.#add((script, id) => addEpisode(script, id));
    CustomSnackBar.showCenterToast("新分集已添加，已进入编辑模式");
  }

  addScene(episode: EpisodeModel): void {
    this.#add((script, id) => addScene(script, episode.id, id));
    CustomSnackBar.showCenterToast(
      `场景${episode.scenes.length + 1}已添加到第${episode.episodeNumber}集，已进入编辑模式`,
    );
  }

  addCharacter(): void {
    this.#add((script, id) => addCharacter(script, id));
    CustomSnackBar.showCenterToast("新角色已添加，已进入编辑模式");
  }

  private finish(): void {
    this.isEditing = false;
    this.#former = [];
    this.#added = [];
  }

  #add(edit: (script: ScriptModel, id: string) => ScriptModel): void {
    if (!this.isEditing) this.begin();
    const id = crypto.randomUUID();
    this.#added = [...this.#added, id];
    this.work.change((script) => edit(script, id));
  }

  #set(id: string, field: string, value: unknown): void {
    this.work.change((script) =>
      findPart(script, id) ? changePart(script, id, { [field]: value }) : script,
    );
  }
}
