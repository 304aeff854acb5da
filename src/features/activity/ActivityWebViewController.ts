import { makeAutoObservable, runInAction } from "mobx";
import { environment } from "../../api/environment";
import { now } from "../../kernel/clock";
import { isRecord, RecordReader } from "../../kernel/RecordReader";
import { Scope } from "../../kernel/Scope";
import { services } from "../../kernel/ServiceLocator";
import { activityPage } from "../../services/activityPage";
import { AppLinks } from "../../services/AppLinks";
import { withoutLoneMark } from "../../services/share/pageQuery";
import { targetIdIn } from "./activityLinks";
import { answerCall } from "./bridgeCalls";

export interface Activity {
  readonly link: string;
  readonly title: string;
  readonly shareThumbUrl?: string | undefined;
}

type State = "loading" | "shown" | "refused" | "failed";
/** "returned" means that the back arrow has led to the first page, and nobody has touched it since. */
type Way = "onwards" | "returning" | "returned";

/** On a foreign page, a second tap on the back arrow within this time closes the web view. */
const IMPATIENCE_MS = 1000;

/** The app can't see into the frame of a web page. */
export class ActivityWebViewController {
  readonly scope = new Scope();
  readonly isKept = true;
  readonly root: string;
  readonly isOwn: boolean;
  /** Counts how often the root page was opened: each time gets a new frame. */
  openings = 0;
  /** The current page's address, as far as the page reports it. */
  address: string;
  private isReachable: boolean | undefined = undefined;
  private isRefused = false;
  private isElsewhere = false;
  private rootTitle = "";
  private documentTitle = "";
  private canGoBack = false;
  readonly #targetId: string;
  readonly #close: () => void;
  #frame: HTMLIFrameElement | null = null;
  #pagesLoaded = 0;
  #isOwnPage = false;
  #way: Way = "onwards";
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
    const { signal } = this.scope;
    window.addEventListener("message", (event) => void this.hear(event), { signal });
    // The window loses the focus to the frame when somebody touches the web page.
    window.addEventListener("blur", () => (this.#way = "onwards"), { signal });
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

    // Asks the server itself, since a frame reports the browser's error page as loaded, too.
    const isReachable = await answers(this.root);
    runInAction(() => {
      if (opening === this.openings) this.isReachable = isReachable;
    });
  }

  onFrameLoaded(): void {
    if (this.#pagesLoaded > 0) this.isElsewhere = !this.#isOwnPage;
    this.#pagesLoaded++;
  }

  goBack(): void {
    if (this.state !== "shown") this.#close();
    else if (this.isElsewhere || !this.isOwn) this.stepBack();
    else if (this.#way === "returned") this.#close();
    else if (this.canGoBack) {
      // Becomes true again if the previous page reports so.
      this.canGoBack = false;
      this.#way = "returning";
      this.send({ method: "bridge.back" });
    } else if (this.isAway) {
      this.#way = "returned";
      void this.openRoot();
    } else this.#close();
  }

  /** The app can't ask a foreign page to go back. */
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
    if (this.#way === "returning" && !this.canGoBack) this.#way = "returned";
    this.moveTo(parameters.text("url").trim(), origin);
  }

  private takeTitle(parameters: RecordReader, origin: string): void {
    this.moveTo(parameters.text("url").trim(), origin);
    const title = parameters.text("title").trim();
    if (!title) return;
    this.documentTitle = title;
    if (this.address === this.root) this.rootTitle ||= title;
  }

  private moveTo(address: string, origin: string): void {
    if (URL.canParse(address) && new URL(address).origin === origin) this.address = address;
  }

  /** Sends to `origin` only, so that another site's page that has loaded meanwhile can't read the message. */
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

/** Whether the server answers at all. The browser hides the status of another site's answer. */
async function answers(address: string): Promise<boolean> {
  try {
    await fetch(address, { method: "HEAD", mode: "no-cors", credentials: "omit" });
    return true;
  } catch {
    return false;
  }
}

async function openWebPage(url: string): Promise<void> {
  if (!URL.canParse(url) || (await services.find(AppLinks).openAppLink(url))) return;
  await activityPage.open({ url, title: new URL(url).host });
}
