import { makeAutoObservable, runInAction } from "mobx";
import { environment } from "../../api/environment";
import { now } from "../../kernel/clock";
import { isRecord, RecordReader } from "../../kernel/RecordReader";
import { Scope } from "../../kernel/Scope";
import { withoutLoneMark } from "../../services/share/pageQuery";
import { targetIdIn } from "./activityLinks";
import { answerCall } from "./bridgeCalls";
import { openWebPage } from "./openWebPage";

export interface Activity {
  readonly link: string;
  readonly title: string;
  readonly shareThumbUrl?: string | undefined;
}

type State = "loading" | "shown" | "refused" | "failed";

/** A second tap on the back arrow so soon comes from somebody who wants to get out. */
const IMPATIENCE_MS = 1000;

/**
 * One look at a page of the web, shown in a frame. What happens inside stays hidden from the app, except
 * for what the page tells: only the house's own pages are heard, and answered.
 */
export class ActivityWebViewController {
  readonly scope = new Scope();
  /** Files that are picked here go on to the editor. */
  readonly isKept = true;
  /** The page that the visit began with. */
  readonly root: string;
  readonly isOwn: boolean;
  /** Counts how often the root page was opened; each time gets a new frame. */
  openings = 0;
  /** Where in the web the person is, as far as the pages tell. */
  address: string;
  /** Unknown at first. */
  private isReachable: boolean | undefined = undefined;
  /** Some pages are there, but show themselves in no app. */
  private isRefused = false;
  /** The frame shows a page that tells nothing of itself. */
  private isElsewhere = false;
  private rootTitle = "";
  private documentTitle = "";
  private canGoBack = false;
  /** A step back led to the root page already. Some pages leave it at once for another: nobody is held there. */
  private hasReturned = false;
  readonly #targetId: string;
  readonly #close: () => void;
  #frame: HTMLIFrameElement | null = null;
  #pagesLoaded = 0;
  /** A page of the house has told that it is in the frame, and not that it leaves. */
  #isOwnPage = false;
  #lastStepBack = -Infinity;

  constructor(
    readonly activity: Activity,
    close: () => void,
  ) {
    this.root = new URL(withoutLoneMark(activity.link)).href;
    this.isOwn = environment.ownOrigins.includes(new URL(this.root).origin);
    this.address = this.root;
    this.#targetId = targetIdIn(this.root);
    this.#close = close;
    makeAutoObservable(this);
  }

  onOpen(): void {
    const hear = (event: MessageEvent) => void this.hear(event);
    window.addEventListener("message", hear);
    this.scope.add(() => window.removeEventListener("message", hear));
    void this.openRoot();
  }

  get state(): State {
    if (this.isReachable === undefined) return "loading";
    if (!this.isReachable) return "failed";
    return this.isRefused ? "refused" : "shown";
  }

  get title(): string {
    if (this.isElsewhere) return "网页";
    return (this.isAway && this.documentTitle) || this.activity.title;
  }

  setFrame = (frame: HTMLIFrameElement | null): void => {
    this.#frame = frame;
    frame?.addEventListener("error", () => this.refuse());
  };

  async openRoot(): Promise<void> {
    const opening = ++this.openings;
    this.isReachable = undefined;
    this.isRefused = false;
    this.address = this.root;
    this.isElsewhere = false;
    this.documentTitle = "";
    this.canGoBack = false;
    this.#pagesLoaded = 0;
    this.#isOwnPage = false;

    // A frame shows the browser's own error page too, and doesn't say so. Once the server answers, the
    // page shows as far as it has come.
    const isReachable = await answers(this.root);
    runInAction(() => {
      if (opening === this.openings) this.isReachable = isReachable;
    });
  }

  /** A page that comes after the first one and says nothing isn't the house's. */
  onFrameLoaded(): void {
    if (this.#pagesLoaded > 0) this.isElsewhere = !this.#isOwnPage;
    this.#pagesLoaded++;
  }

  /** One step back inside the page, then to its root, then out. */
  goBack(): void {
    if (this.state !== "shown") this.#close();
    else if (this.isElsewhere || !this.isOwn) this.stepBack();
    else if (this.canGoBack) {
      // The page that comes next says whether it can go back further. Until then it can't, so that a page
      // that hangs holds nobody.
      this.canGoBack = false;
      this.hasReturned = false;
      this.send({ method: "bridge.back" });
    } else if (this.isAway && !this.hasReturned) {
      this.hasReturned = true;
      void this.openRoot();
    } else this.#close();
  }

  /** Foreign pages don't tell their steps, but the browser knows them. Before the first one it leaves this page. */
  private stepBack(): void {
    const isImpatient = now() - this.#lastStepBack < IMPATIENCE_MS;
    this.#lastStepBack = now();
    if (isImpatient) this.#close();
    else history.back();
  }

  private get isAway(): boolean {
    return this.address !== this.root || this.hasOtherTitle;
  }

  private get hasOtherTitle(): boolean {
    return (
      this.rootTitle !== "" && this.documentTitle !== "" && this.documentTitle !== this.rootTitle
    );
  }

  private refuse(): void {
    this.isRefused = true;
  }

  /** Neither the frame nor anything in a message says who speaks: only the browser's own word counts. */
  private async hear({ source, origin, data }: MessageEvent): Promise<void> {
    if (!source || source !== this.#frame?.contentWindow) return;
    if (!environment.ownOrigins.includes(origin)) return;
    const message = new RecordReader(parse(data));
    const method = message.text("method");
    const parameters = message.inner("params");

    if (method === "bridge.part") return void (this.#isOwnPage = false);
    if (method === "bridge.urlChange") return this.takeAddress(parameters, origin);
    if (method === "bridge.titleChange") return this.takeTitle(parameters, origin);
    if (method === "bridge.leave") return openWebPage(parameters.text("url"));
    const id = message.text("id");
    if (!method || !id) return;

    const { reply, afterwards } = await answerCall(method, parameters, {
      ...this.activity,
      address: this.address,
      targetId: this.#targetId,
      isOpen: () => !this.scope.ended,
      close: this.#close,
    });
    this.send({ id, ...reply }, origin);
    afterwards?.();
  }

  private takeAddress(parameters: RecordReader, origin: string): void {
    this.#isOwnPage = true;
    this.isElsewhere = false;
    this.canGoBack = parameters.flag("canGoBack");
    this.moveTo(parameters.text("url").trim(), origin);
  }

  private takeTitle(parameters: RecordReader, origin: string): void {
    this.moveTo(parameters.text("url").trim(), origin);
    const title = parameters.text("title").trim();
    if (!title) return;
    this.documentTitle = title;
    if (this.address === this.root) this.rootTitle ||= title;
  }

  /** A page speaks for itself alone. */
  private moveTo(address: string, origin: string): void {
    if (URL.canParse(address) && new URL(address).origin === origin) this.address = address;
  }

  /** A page that came in between must not read what was meant for the former one. */
  private send(message: object, origin = new URL(this.address).origin): void {
    this.#frame?.contentWindow?.postMessage(message, origin);
  }
}

function parse(text: unknown): unknown {
  if (typeof text !== "string") return undefined;
  try {
    const message: unknown = JSON.parse(text);
    return isRecord(message) ? message : undefined;
  } catch {
    return undefined;
  }
}

/** Another host shows its answer to nobody, but that there is one. */
async function answers(address: string): Promise<boolean> {
  try {
    await fetch(address, { method: "HEAD", mode: "no-cors", credentials: "omit" });
    return true;
  } catch {
    return false;
  }
}
