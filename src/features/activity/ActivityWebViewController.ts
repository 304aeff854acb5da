import { makeAutoObservable } from "mobx";
import { HttpString } from "../../api/HttpString";
import { isRecord, RecordReader } from "../../kernel/RecordReader";
import { Scope } from "../../kernel/Scope";
import { withoutLoneMark } from "../../services/share/pageQuery";
import { targetIdIn } from "./activityLinks";
import { answerCall } from "./bridgeCalls";

export interface Activity {
  readonly link: string;
  readonly title: string;
  readonly shareThumbUrl?: string | undefined;
}

type State = "loading" | "shown" | "failed";

/**
 * One look at a page of the web, shown in a frame. What happens inside stays hidden from the app, except
 * for what the page tells: only the house's own pages are heard, and answered.
 */
export class ActivityWebViewController {
  readonly scope = new Scope();
  /** The page that the visit began with. */
  readonly root: string;
  readonly targetId: string;
  state: State = "loading";
  /** Counts how often the root page was opened; each time gets a new frame. */
  openings = 0;
  /** Where in the web the person is, as far as the pages tell. */
  address: string;
  private rootTitle = "";
  private documentTitle = "";
  private canGoBack = false;
  /** A step back led to the root page already. Some pages leave it at once for another: nobody is held there. */
  private hasReturned = false;
  private frame: HTMLIFrameElement | null = null;
  private isReachable: Promise<boolean> = Promise.resolve(true);

  constructor(
    readonly activity: Activity,
    private readonly close: () => void,
  ) {
    this.root = new URL(withoutLoneMark(activity.link)).href;
    this.address = this.root;
    this.targetId = targetIdIn(this.root);
    makeAutoObservable<this, "close" | "frame" | "isReachable">(this, {
      scope: false,
      activity: false,
      root: false,
      targetId: false,
      close: false,
      frame: false,
      isReachable: false,
    });
  }

  onOpen(): void {
    const hear = (event: MessageEvent) => void this.hear(event);
    window.addEventListener("message", hear);
    this.scope.add(() => window.removeEventListener("message", hear));
    this.openRoot();
  }

  get title(): string {
    return (this.isAway && this.documentTitle) || this.activity.title;
  }

  setFrame = (frame: HTMLIFrameElement | null): void => {
    this.frame = frame;
  };

  openRoot(): void {
    this.openings++;
    this.state = "loading";
    this.address = this.root;
    this.documentTitle = "";
    this.canGoBack = false;
    this.isReachable = answers(this.root);
  }

  /** A frame loads the browser's own error page too, and doesn't say so. */
  async onFrameLoaded(): Promise<void> {
    const opening = this.openings;
    const isReachable = await this.isReachable;
    if (opening === this.openings) this.show(isReachable);
  }

  /** One step back inside the page, then to its root, then out. */
  goBack(): void {
    if (this.canGoBack) {
      // The page that comes tells whether there is more. One that hangs holds nobody.
      this.canGoBack = false;
      this.hasReturned = false;
      this.send({ method: "bridge.back" });
    } else if (this.isAway && !this.hasReturned) {
      this.hasReturned = true;
      this.openRoot();
    } else this.close();
  }

  private get isAway(): boolean {
    return this.address !== this.root || this.hasOtherTitle;
  }

  private get hasOtherTitle(): boolean {
    return (
      this.rootTitle !== "" && this.documentTitle !== "" && this.documentTitle !== this.rootTitle
    );
  }

  private show(isReachable: boolean): void {
    this.state = isReachable ? "shown" : "failed";
  }

  /** Neither the frame nor anything in a message says who speaks: only the browser's own word counts. */
  private async hear({ source, origin, data }: MessageEvent): Promise<void> {
    if (!source || source !== this.frame?.contentWindow) return;
    if (!HttpString.ownOrigins.includes(origin)) return;
    const message = new RecordReader(parse(data));
    const method = message.text("method");
    const parameters = message.inner("params");

    if (method === "bridge.urlChange") return this.takeAddress(parameters, origin);
    if (method === "bridge.titleChange") return this.takeTitle(parameters, origin);
    const id = message.text("id");
    if (!method || !id) return;

    const { reply, afterwards } = await answerCall(method, parameters, {
      ...this.activity,
      address: this.address,
      targetId: this.targetId,
      isOpen: () => !this.scope.ended,
      close: this.close,
    });
    this.send({ id, ...reply }, origin);
    afterwards?.();
  }

  private takeAddress(parameters: RecordReader, origin: string): void {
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
    this.frame?.contentWindow?.postMessage(message, origin);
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
