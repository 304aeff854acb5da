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
import type { Order } from "./Order";
import { readOrder } from "./readOrder";
import { assistantOf, type ScriptAssistant } from "./ScriptAssistant";
import { ScriptEditor } from "./ScriptEditor";

export const CHAT = 0;
export const SCRIPT = 1;

/** Among the script's pages. */
const SCENES = 3;

/** What is written for the assistant, and what it is meant for. */
interface Idea {
  readonly text: string;
  readonly mode: ScriptCreationMode;
}

/** An open script with the two who write it. */
export interface Studio {
  readonly work: ScriptWork;
  readonly assistant: ScriptAssistant;
  readonly editor: ScriptEditor;
}

/** The page on which a person writes a script together with the assistant. */
export class ScriptCreationController {
  readonly scope = new Scope();
  studio: Studio | undefined = undefined;
  error: unknown = undefined;

  /** Which half a narrow screen shows: `CHAT` or `SCRIPT`. */
  currentTabIndex = CHAT;
  /** Of the script's four pages. */
  previewIndex = 0;
  /** Until something is sent in it. */
  chosenMode: ScriptCreationMode | undefined = undefined;
  text = "";
  /** Says what the chosen mode is for, until something is sent in it. */
  notice: ChatMessageModel | undefined = undefined;

  readonly #scriptId: string | undefined;
  readonly #keep: (visit: { scriptId: string }) => void;
  readonly #arrival: Arrival;
  readonly #unsent: Unsent;
  #opening: readonly ChatMessageModel[] = [];

  /** `keep` has a reload open the same script. */
  constructor({ scriptId, projectId }: ScriptVisit, keep: (visit: { scriptId: string }) => void) {
    this.#scriptId = scriptId ?? projectId;
    this.#arrival = projectId ? "handedOver" : "found";
    this.#keep = keep;
    makeAutoObservable(this, {
      studio: observableRef,
      error: observableRef,
      notice: observableRef,
    });
    this.#unsent = new Unsent(() => `idea/${this.#ideaFor}`, this);
  }

  onOpen(): void {
    this.scope.add(this.#unsent.keep());
    void this.load();
  }

  async load(): Promise<void> {
    this.error = undefined;
    try {
      const work = await openScript(this.#scriptId);
      this.scope.add(() => work.end());
      if (!this.scope.ended) runInAction(() => this.#begin(work));
    } catch (error) {
      runInAction(() => (this.error = error));
    }
  }

  get messages(): readonly ChatMessageModel[] {
    if (!this.studio) return [];
    return [...this.#opening, ...this.studio.work.messages, ...(this.notice ? [this.notice] : [])];
  }

  /** A new script begins with the first message. Before that it is stored nowhere. */
  get isUntouched(): boolean {
    return this.#scriptId === undefined && !this.studio?.work.messages.length;
  }

  /** What the next sentence is for: once there is an outline a change of it, unless its person has chosen. */
  get currentMode(): ScriptCreationMode {
    const hasOutline = this.studio && this.studio.work.script.episodes.length > 0;
    return this.chosenMode ?? (hasOutline ? "edit" : "overview");
  }

  get canSend(): boolean {
    return this.text.trim() !== "" && this.studio?.assistant.isWriting === false;
  }

  get unsent(): Idea | undefined {
    return this.text ? { text: this.text, mode: this.currentMode } : undefined;
  }

  resume(kept?: Idea): void {
    this.text = kept?.text ?? "";
    if (kept) this.chosenMode = kept.mode;
  }

  setText(text: string): void {
    this.text = text;
  }

  /** Before a new outline, its person is asked about what goes. The words stay in the field until they agree. */
  async send(): Promise<void> {
    const { studio } = this;
    if (!studio || !this.canSend) return;
    const text = this.text.trim();
    const { gate, script } = studio.work;
    const order = readOrder(text, this.currentMode, script);
    const isNewOutline = "mode" in order && order.mode === "overview";
    const agreed = isNewOutline ? new Set<string>() : undefined;
    if (agreed && !(await gate.opensFor(withoutStory, agreed))) return;
    runInAction(() => this.#order(studio, text, order, agreed));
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

  /** Until all is written, or the person has gone there. */
  async #offerChat(text: string, writing: Promise<void> | undefined): Promise<void> {
    const arrival = when(() => this.currentTabIndex === CHAT);
    const end = Promise.race([writing, arrival]);
    CustomSnackBar.showWithAction(text, "查看对话", () => this.showTab(CHAT), end);
    await end;
    arrival.cancel();
  }

  #order({ assistant }: Studio, text: string, order: Order, agreed?: Set<string>): void {
    this.text = "";
    this.#settleNotice();
    this.chosenMode = undefined;
    void assistant.ask(text, order, agreed);
  }

  get #ideaFor(): string {
    return this.isUntouched ? "new" : (this.#scriptId ?? this.studio!.work.script.id);
  }

  /** A notice belongs to the chat as soon as the chat goes on. */
  #settleNotice(): void {
    if (this.notice) this.studio?.work.say(this.notice);
    this.notice = undefined;
  }

  #begin(work: ScriptWork): void {
    const assistant = assistantOf(work);
    const editor = new ScriptEditor(work);
    this.#opening = openingOf(work.script, this.#arrival);
    this.studio = { work, assistant, editor };
    this.scope.add(editor.followSaves());
    // One that came whole, from the market, is there to be read first.
    if (work.messages.length === 0 && work.script.episodes.length > 0) this.showTab(SCRIPT);
    this.scope.add(assistant.watch(this));
    this.scope.add(
      when(
        () => !this.isUntouched,
        () => this.#keep({ scriptId: work.script.id }),
      ),
    );
  }
}
