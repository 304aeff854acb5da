/*
 * Holds the state of the script creation page: the shown tab and preview page, the message being
 * typed with its mode, and the opened script with its assistant and editor. `onOpen` registers
 * what has to outlast a reload and then loads; once the script is there, `#begin` sets `studio`,
 * on which the getters and actions depend. `send` turns the text into a request, asks for consent
 * if a new outline is wanted, and passes it to the assistant. What has to stop with the page is
 * added to `scope`.
 */
import { makeAutoObservable, observableRef, runInAction, when } from "mobx";
import type { ChatMessageModel } from "../../../api/scripts/ChatMessageModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { Scope } from "../../../kernel/Scope";
import { Unsent } from "../../../saved/Unsent";
import { openScript } from "../../../scripts/openScript";
import type { ScriptVisit } from "../../../scripts/scriptPages";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { type Arrival, message, MODES, openingOf, type ScriptCreationMode } from "./assistantTexts";
import { withoutStory } from "./applyReply";
import { readRequest, type ScriptRequest } from "./readRequest";
import { assistantOf, type ScriptAssistant } from "./ScriptAssistant";
import { ScriptEditor } from "./ScriptEditor";

/**
 * The page lists its tab titles and its swipe pages in this order.
 */
export const CHAT = 0;
export const SCRIPT = 1;

/** The index of the scenes among the preview's pages. */
const SCENES = 3;

interface UnsentMessage {
  readonly text: string;
  readonly mode: ScriptCreationMode;
}

/**
 * The three share one work and are set together, so a defined `studio` means that loading has
 * succeeded.
 */
export interface Studio {
  readonly work: ScriptWork;
  readonly assistant: ScriptAssistant;
  readonly editor: ScriptEditor;
}

export class ScriptCreationController {
  readonly scope = new Scope();
  studio: Studio | undefined = undefined;
  error: unknown = undefined;

  /** Which half a narrow screen shows: `CHAT` or `SCRIPT`. */
  currentTabIndex = CHAT;
  previewIndex = 0;
  /**
   * While undefined, `currentMode` follows the script.
   */
  chosenMode: ScriptCreationMode | undefined = undefined;
  text = "";
  /** Explains the chosen mode at the end of the chat. */
  notice: ChatMessageModel | undefined = undefined;

  readonly #scriptId: string | undefined;
  readonly #keep: (visit: { scriptId: string }) => void;
  readonly #arrival: Arrival;
  readonly #unsent: Unsent;
  #opening: readonly ChatMessageModel[] = [];

  /** `keep` stores the script's id for a reload. */
  constructor({ scriptId, projectId }: ScriptVisit, keep: (visit: { scriptId: string }) => void) {
    // `scriptId` wins if both are given, but the arrival still counts as "handedOver".
    this.#scriptId = scriptId ?? projectId;
    this.#arrival = projectId ? "handedOver" : "found";
    this.#keep = keep;
    makeAutoObservable(this, {
      studio: observableRef,
      error: observableRef,
      notice: observableRef,
    });
    // The key is a function because it changes: `idea/new` until the first message, then `idea/`
    // and the script's id.
    this.#unsent = new Unsent(() => `idea/${this.#unsentKey}`, this);
  }

  onOpen(): void {
    this.scope.add(this.#unsent.keep());
    // Fires once: at once for a given id, otherwise with the first message. By then `studio`
    // exists, which `#id` relies on.
    this.scope.add(
      when(
        () => !this.isUntouched,
        () => this.#keep({ scriptId: this.#id }),
      ),
    );
    void this.load();
  }

  /**
   * Also serves as the retry, so the former error is cleared first. A failure ends up in `error`
   * and doesn't reject the promise.
   */
  async load(): Promise<void> {
    this.error = undefined;
    try {
      const work = await openScript(this.#scriptId);
      this.scope.add(() => work.end());
      // The page may have been closed while the script was opening; then no studio is set up.
      if (!this.scope.ended) runInAction(() => this.#begin(work));
    } catch (error) {
      runInAction(() => (this.error = error));
    }
  }

  /**
   * The notice comes last and isn't part of the conversation until the next message is sent.
   */
  get messages(): readonly ChatMessageModel[] {
    if (!this.studio) return [];
    return [...this.#opening, ...this.studio.work.messages, ...(this.notice ? [this.notice] : [])];
  }

  get isUntouched(): boolean {
    return this.#scriptId === undefined && !this.studio?.work.messages.length;
  }

  get currentMode(): ScriptCreationMode {
    const hasOutline = this.studio && this.studio.work.script.episodes.length > 0;
    return this.chosenMode ?? (hasOutline ? "edit" : "overview");
  }

  /**
   * The comparison with `false` also rules out sending before the studio exists, when the value is
   * undefined.
   */
  get canSend(): boolean {
    return this.text.trim() !== "" && this.studio?.assistant.isWriting === false;
  }

  get unsent(): UnsentMessage | undefined {
    return this.text ? { text: this.text, mode: this.currentMode } : undefined;
  }

  /**
   * Without a kept message the text is emptied, but the chosen mode stays.
   */
  resume(kept?: UnsentMessage): void {
    this.text = kept?.text ?? "";
    if (kept) this.chosenMode = kept.mode;
  }

  setText(text: string): void {
    this.text = text;
  }

  /** If the message asks for a new outline, the person first has to accept what they would lose. */
  async send(): Promise<void> {
    const { studio } = this;
    if (!studio || !this.canSend) return;
    // Text and request are fixed before the dialog opens, so what is sent is what the person was
    // asked about.
    const text = this.text.trim();
    const { gate, script } = studio.work;
    const request = readRequest(text, this.currentMode, script);
    const isNewOutline = "mode" in request && request.mode === "overview";
    // Other requests have no set and skip the gate. For a new outline, the set given to the gate
    // goes on to the assistant.
    const agreed = isNewOutline ? new Set<string>() : undefined;
    if (agreed && !(await gate.opensFor(withoutStory, agreed))) return;
    runInAction(() => this.#submit(studio, text, request, agreed));
  }

  switchScriptMode(mode: ScriptCreationMode): void {
    this.chosenMode = mode;
    this.notice = message("system", MODES.find((each) => each.mode === mode)!.notice);
  }

  async generateScenes(episode: EpisodeModel): Promise<void> {
    const writing = this.studio?.assistant.askForEpisode(episode);
    await this.#offerChat("已发送生成场景请求到AI对话，请在“对话”中查看生成进度", writing);
  }

  async generateAllScenes(episodes: readonly EpisodeModel[]): Promise<void> {
    const writing = this.studio?.assistant.askForAll(episodes);
    await this.#offerChat(`已发送批量生成请求，将为 ${episodes.length} 个剧集生成场景`, writing);
  }

  showTab(index: number): void {
    this.currentTabIndex = index;
  }

  showPreview(index: number): void {
    this.previewIndex = index;
  }

  showScenes(): void {
    this.showTab(SCRIPT);
    this.showPreview(SCENES);
  }

  /**
   * Offers the chat until the writing ends or the chat is shown, whichever is first. If the chat
   * is already open, or there is no studio and `writing` is undefined, the race is over at once.
   */
  async #offerChat(text: string, writing: Promise<void> | undefined): Promise<void> {
    const arrival = when(() => this.currentTabIndex === CHAT);
    const end = Promise.race([writing, arrival]);
    CustomSnackBar.showWithAction(text, "查看对话", () => this.showTab(CHAT), end);
    await end;
    // If the writing ended first, this stops observing the tab.
    arrival.cancel();
  }

  #submit({ assistant }: Studio, text: string, request: ScriptRequest, agreed?: Set<string>): void {
    this.text = "";
    // The notice joins the conversation before the message it belongs to. Resetting the mode
    // afterwards doesn't affect `request`, which is already made.
    this.#settleNotice();
    this.chosenMode = undefined;
    void assistant.ask(text, request, agreed);
  }

  get #unsentKey(): string {
    return this.isUntouched ? "new" : this.#id;
  }

  get #id(): string {
    // Without a given id this needs the studio, so callers check `isUntouched` first.
    return this.#scriptId ?? this.studio!.work.script.id;
  }

  #settleNotice(): void {
    if (this.notice) this.studio?.work.say(this.notice);
    this.notice = undefined;
  }

  #begin(work: ScriptWork): void {
    const assistant = assistantOf(work);
    const editor = new ScriptEditor(work);
    // MobX doesn't observe private fields. `messages` picks up the opening because `studio`
    // changes in the same action.
    this.#opening = openingOf(work.script, this.#arrival);
    this.studio = { work, assistant, editor };
    this.scope.add(editor.followSaves());
    // A script that has episodes but no conversation opens on its preview.
    if (work.messages.length === 0 && work.script.episodes.length > 0) this.showTab(SCRIPT);
    this.scope.add(assistant.watch(this));
  }
}
