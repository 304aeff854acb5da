import { makeAutoObservable, observableRef, reaction } from "mobx";
import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { DialogueModel } from "../../../api/scripts/DialogueModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { rememberName, renameCharacter, withCurrentNames } from "../../../scripts/castNames";
import { allParts, changePart, findPart, type ScriptPart } from "../../../scripts/changePart";
import { isSame, keepWords, merge } from "../../../scripts/merge";
import { saveAndTell } from "./saveAndTell";
import { addCharacter, addEpisode, addScene, removeAndRenumber } from "./scriptEdits";

interface Typed {
  readonly id: string;
  readonly field: string;
  readonly former: unknown;
  readonly value: unknown;
  /** Whether somebody else already had lines under the typed name. */
  readonly isShared: boolean;
}

/**
 * Edits a script by hand. Typing changes the script at once, but can be discarded until `work.save` is called
 * or the editing ends.
 */
export class ScriptEditor {
  isEditing = false;
  #typed: readonly Typed[] = [];
  #added: readonly string[] = [];

  constructor(readonly work: ScriptWork) {
    makeAutoObservable(this, { work: observableRef });
  }

  /** Whether there are changes that aren't saved, or that the person can still discard. */
  get isUnsaved(): boolean {
    return this.work.state !== "saved" || this.#typed.length + this.#added.length > 0;
  }

  get hasTyped(): boolean {
    return this.#typed.some(({ former, value }) => !isSame(former, value));
  }

  begin(): void {
    this.isEditing = true;
  }

  /** Makes changes final whenever `work.save` is called, and when the returned function is called. */
  followSaves(): () => void {
    const forget = reaction(
      () => this.work.saveCount,
      () => this.#settle(),
    );
    return () => {
      forget();
      this.#settle();
    };
  }

  change<Part extends ScriptPart>(part: Part, field: keyof Part & string, value: unknown): void {
    const { id } = part;
    const earlier = this.#typed.find((typed) => typed.id === id && typed.field === field);
    const former = earlier ? this.#without(earlier) : part[field];
    const others = this.#typed.filter((typed) => typed !== earlier);
    const isShared = field === "name" && hasLinesOfOthers(this.work.script, id, value);
    this.#typed = [...others, { id, field, former, value, isShared }];
    if (!earlier && part instanceof CharacterModel && field === "name")
      this.work.change((whole) => rememberName(whole, part));
    this.#set(id, field, value, earlier?.isShared);
  }

  isNewest(id: string): boolean {
    return this.#added.at(-1) === id;
  }

  confirm(): Promise<boolean> {
    const numbers = this.work.script.episodes
      .filter((episode) => this.#typed.some(({ id }) => findPart(episode, id)))
      .map(({ episodeNumber }) => episodeNumber);
    const synced = numbers.length > 0 ? `\n第${numbers.join("、")}集的变更已同步到云端` : "";
    this.finish();
    return saveAndTell(this.work, { saved: `剧本内容已保存${synced}`, failed: "保存失败: " });
  }

  /**
   * Undoes typed changes that aren't final yet. Parts that the person has added stay, and so do words from
   * other devices.
   */
  cancel(): void {
    for (const typed of this.#typed.toReversed()) {
      const { id, field, value, isShared } = typed;
      // Without the typed name, lines in the former versions would lose their speaker.
      if (field !== "name")
        this.work.dropTyped(id, field, value, (text) => this.#without(typed, text));
      this.#set(id, field, this.#without(typed), isShared);
    }
    this.finish();
    // A save in the background may have sent the typed words.
    if (this.work.isOnServer()) void this.work.sync();
  }

  /** Added parts that have got other content since, such as shots, stay. */
  discard(): void {
    const added = this.#added;
    const grown = added
      .flatMap((id) => findPart(this.work.script, id) ?? [])
      .filter((part) => allParts(part).some((each) => !added.includes(each.id) || isUsed(each)));
    this.#typed = this.#typed.filter(({ id }) => !grown.some((part) => findPart(part, id)));
    this.cancel();
    const blank = added.filter((id) => isBlank(findPart(this.work.script, id)));
    if (blank.length > 0) this.work.change((script) => removeAndRenumber(script, blank));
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

  /** Keeps all changes. They can't be discarded any more. */
  finish(): void {
    this.isEditing = false;
    this.#settle();
  }

  #settle(): void {
    for (const id of this.#added) this.work.tentative.delete(id);
    this.#typed = [];
    this.#added = [];
  }

  /** The value that the field would have without this edit. */
  #without(
    { id, field, former, value }: Typed,
    current: unknown = findPart(this.work.script, id)?.[field as keyof ScriptPart],
  ): unknown {
    const { script } = this.work;
    if (isSame(current, value)) return former;
    const isNaming =
      field === "characterName" || this.#typed.some((typed) => typed.field === "name");
    const named = (text: unknown) =>
      typeof text === "string" && !isNaming ? withCurrentNames(text, script) : text;
    // Otherwise, a sentence would count as changed because others have renamed somebody in it.
    const rename = named(current) === current ? named : (text: unknown) => text;
    // What others write into an emptied text mustn't replace all that was there.
    const settle = value === "" ? keepWords : (mine: string) => mine;
    return merge(rename(value), current, rename(former), settle, field);
  }

  #add(edit: (script: ScriptModel, id: string) => ScriptModel): void {
    if (!this.isEditing) this.begin();
    const id = crypto.randomUUID();
    this.#added = [...this.#added, id];
    this.work.tentative.add(id);
    this.work.change((script) => edit(script, id));
  }

  #set(id: string, field: string, value: unknown, isShared?: boolean): void {
    this.work.change((script) => {
      if (field === "name") return renameCharacter(script, id, String(value), isShared);
      return findPart(script, id) ? changePart(script, id, { [field]: value }) : script;
    });
  }
}

const hasLinesOfOthers = (script: ScriptModel, id: string, name: unknown): boolean =>
  allParts(script).some(
    (part) =>
      part instanceof DialogueModel && part.characterName === name && part.characterId !== id,
  );

const isUsed = (part: ScriptPart): boolean =>
  (part instanceof SceneModel && part.shots.length > 0) ||
  (part instanceof CharacterModel && !!part.faceId);

/** Titles, names and places don't count, since a new part has them from the start. */
const isBlank = (part: ScriptPart | undefined): boolean =>
  part !== undefined && allParts(part).every((each) => !hasWords(each) && !isUsed(each));

const hasWords = (part: ScriptPart) =>
  ("description" in part && part.description !== "") || part instanceof DialogueModel;
