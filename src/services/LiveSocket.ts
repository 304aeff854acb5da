import { makeAutoObservable, when } from "mobx";
import { apiAddress, segment } from "../api/request";
import { Broadcast } from "../kernel/Broadcast";
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { Scope } from "../kernel/Scope";

export interface SocketAccount {
  readonly userId: string;
  readonly token: string;
}

export type ConnectionStatus =
  /** No account is bound. */
  | "idle"
  /** A socket is opening, or the server hasn't accepted the login yet. */
  | "connecting"
  | "connected"
  /** Waits before the next attempt. */
  | "reconnecting"
  /** The server has refused the login. Only `bind` leads to another attempt. */
  | "disconnected";

type Event = "bound" | "unbound" | "accepted" | "refused" | "lost" | "due";

const ANY_TIME = { bound: "connecting", unbound: "idle" } as const;

/** Events that a state doesn't list are ignored. */
const TRANSITIONS: Record<ConnectionStatus, Partial<Record<Event, ConnectionStatus>>> = {
  idle: ANY_TIME,
  connecting: {
    ...ANY_TIME,
    accepted: "connected",
    refused: "disconnected",
    lost: "reconnecting",
  },
  connected: { ...ANY_TIME, refused: "disconnected", lost: "reconnecting" },
  reconnecting: { ...ANY_TIME, due: "connecting" },
  disconnected: ANY_TIME,
};

const HEARTBEAT_MS = 10_000;
const MISSED_HEARTBEATS = 2;
/** How long `wake` waits for an answer before it gives up the connection. */
const ANSWER_MS = 3000;
const CONNECT_TIMEOUT_MS = 10_000;
/** A login counts as accepted if it isn't refused within this time, since some servers don't confirm it. */
const CONFIRMATION_MS = 1000;
const FIRST_WAIT_MS = 2000;
const LONGEST_WAIT_MS = 20_000;
/** After a connection that lasted this long, the waits between attempts start short again. */
const STABLE_MS = 10_000;
const NOT_SIGNED_IN = 4401;

/** The app's only WebSocket. */
export class LiveSocket {
  status: ConnectionStatus = "idle";
  /** Arriving frames, as parsed JSON or as text. Heartbeats and answers to the login are left out. */
  readonly frames = new Broadcast<unknown>();

  /** Heartbeats sent since the last frame arrived. */
  private unanswered = 0;

  readonly #open: (address: string) => WebSocket;
  #account: SocketAccount | undefined;
  #socket: WebSocket | undefined;
  /** Holds the timers and listeners of the current socket, or of the wait before the next one. */
  #attempt = new Scope();
  #failures = 0;

  constructor(open = (address: string) => new WebSocket(address)) {
    this.#open = open;
    makeAutoObservable(this);
  }

  get isConnected(): boolean {
    return this.status === "connected";
  }

  /**
   * Connects for this account, and closes the socket of the former one. Without an account, only closes it.
   */
  bind(account: SocketAccount | undefined): void {
    this.#account = account;
    this.#failures = 0;
    this.dispatch(account ? "bound" : "unbound");
  }

  send(frame: object): void {
    if (!this.isConnected) throw new Error("WSS 未连接");
    this.write(frame);
  }

  async wake(): Promise<void> {
    if (this.isConnected) await this.askForAnswer();
    this.dispatch("due");
    await when(() => this.status !== "connecting");
  }

  /** Call this when the browser is offline. The socket itself would notice that much later. */
  drop(): void {
    this.dispatch("lost");
  }

  private dispatch(event: Event): void {
    const next = TRANSITIONS[this.status][event];
    if (!next) return;
    this.status = next;
    if (next === "connected") return this.keepAlive();

    // Closes the former socket and stops listening to it.
    this.#attempt.end();
    this.#attempt = new Scope();
    if (next === "connecting") this.connect();
    if (next === "reconnecting") this.waitForNextTry();
  }

  private connect(): void {
    const { userId, token } = this.#account!;
    const attempt = this.#attempt;
    const address = apiAddress(`/ws/${segment(userId)}`).replace(/^http/, "ws");
    const socket = this.#open(address);
    this.#socket = socket;
    attempt.add(() => socket.close());
    attempt.after(CONNECT_TIMEOUT_MS, () => this.isConnected || this.dispatch("lost"));

    const { signal } = attempt;
    socket.addEventListener("open", () => this.showLogin(token), { signal });
    socket.addEventListener("message", ({ data }) => this.receive(data), { signal });
    socket.addEventListener(
      "close",
      ({ code }) => this.dispatch(code === NOT_SIGNED_IN ? "refused" : "lost"),
      { signal },
    );
  }

  private showLogin(token: string): void {
    this.write({ type: "auth", token });
    this.#attempt.after(CONFIRMATION_MS, () => this.dispatch("accepted"));
  }

  private keepAlive(): void {
    this.unanswered = 0;
    this.#attempt.every(HEARTBEAT_MS, () => this.beat());
    this.#attempt.after(STABLE_MS, () => (this.#failures = 0));
  }

  private beat(): void {
    if (this.unanswered === MISSED_HEARTBEATS) return this.dispatch("lost");
    this.unanswered++;
    this.write({ type: "ping" });
  }

  private async askForAnswer(): Promise<void> {
    const attempt = this.#attempt;
    // Callers at the same moment share one heartbeat.
    if (this.unanswered === 0) this.beat();
    try {
      await when(() => this.unanswered === 0, { timeout: ANSWER_MS, signal: attempt.signal });
    } catch {
      if (!attempt.ended) this.dispatch("lost");
    }
  }

  private waitForNextTry(): void {
    const wait = Math.min(FIRST_WAIT_MS * 2 ** this.#failures++, LONGEST_WAIT_MS);
    this.#attempt.after(wait, () => this.dispatch("due"));
  }

  private receive(data: unknown): void {
    this.unanswered = 0;
    const { kind, content } = readFrame(data);
    if (kind === "auth_ok" || kind === "other") this.dispatch("accepted");
    if (kind === "ping") this.write({ type: "pong" });
    if (kind === "other") this.frames.send(content);
  }

  private write(frame: object): void {
    this.#socket?.send(JSON.stringify(frame));
  }
}

const HEARTBEATS = ["ping", "pong", "heartbeat"] as const;
const LOGIN_ANSWERS = ["auth_ok", "auth_error"] as const;

type Kind = (typeof HEARTBEATS)[number] | (typeof LOGIN_ANSWERS)[number] | "other";

function readFrame(data: unknown): { kind: Kind; content: unknown } {
  const content = parsed(String(data));
  const word = isRecord(content)
    ? new RecordReader(content).filledText("type", "event", "action", "op")
    : String(content).trim();
  const known = [...HEARTBEATS, ...LOGIN_ANSWERS].find((kind) => kind === word?.toLowerCase());
  return { kind: known ?? "other", content };
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

export const liveSocket = new LiveSocket();
