import { makeAutoObservable, when } from "mobx";
import { apiAddress, segment } from "../api/request";
import { Broadcast } from "../kernel/Broadcast";
import { Scope } from "../kernel/Scope";
import { readFrame } from "./readFrame";

/** Whose socket it is, and the login that proves it. */
export interface SocketAccount {
  readonly userId: string;
  readonly token: string;
}

export type ConnectionStatus =
  /** Nobody is signed in. */
  | "idle"
  /** A socket is on its way, or not let in yet. */
  | "connecting"
  | "connected"
  /** Waits before the next try. */
  | "reconnecting"
  /** The server refused this login; another one may do better. */
  | "disconnected";

type Event = "bound" | "unbound" | "accepted" | "refused" | "lost" | "due";

const ANY_TIME = { bound: "connecting", unbound: "idle" } as const;

/** Where each event leads. An event that a state doesn't name changes nothing in it. */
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
/** How long somebody who has just come back waits for a sign of life. */
const ANSWER_MS = 3000;
const CONNECT_TIMEOUT_MS = 10_000;
/** Not every server confirms a login: one that hasn't refused it by then has taken it. */
const CONFIRMATION_MS = 1000;
const FIRST_WAIT_MS = 2000;
const LONGEST_WAIT_MS = 20_000;
/** A connection that lasted this long was a good one. */
const STABLE_MS = 10_000;
/** Closes a socket whose login doesn't hold. After any other end, another try may go better. */
const NOT_SIGNED_IN = 4401;

/** The app's one socket. It belongs to the signed-in person, and comes back by itself. */
export class LiveSocket {
  status: ConnectionStatus = "idle";
  /** What arrives, heartbeats left out: objects, or a text that is no JSON. */
  readonly frames = new Broadcast<unknown>();

  /** Heartbeats since the last frame that came. */
  private unanswered = 0;

  readonly #open: (address: string) => WebSocket;
  #account: SocketAccount | undefined;
  #socket: WebSocket | undefined;
  /** Holds one socket, or one wait for the next, with all its timers and listeners. */
  #attempt = new Scope();
  #failures = 0;

  constructor(open = (address: string) => new WebSocket(address)) {
    this.#open = open;
    makeAutoObservable(this);
  }

  get isConnected(): boolean {
    return this.status === "connected";
  }

  /** Connects for this account and no other; without one, for nobody. */
  bind(account: SocketAccount | undefined): void {
    this.#account = account;
    this.#failures = 0;
    this.dispatch(account ? "bound" : "unbound");
  }

  send(frame: object): void {
    if (!this.isConnected) throw new Error("WSS 未连接");
    this.write(frame);
  }

  /**
   * For a moment when the network may be back, or the connection secretly gone. Resolves once there is
   * a live connection, or a try has shown that there is none.
   */
  async wake(): Promise<void> {
    if (this.isConnected) await this.askForAnswer();
    this.dispatch("due");
    await when(() => this.status !== "connecting");
  }

  /** The network is gone, which the socket itself would notice much later. */
  drop(): void {
    this.dispatch("lost");
  }

  private dispatch(event: Event): void {
    const next = TRANSITIONS[this.status][event];
    if (!next) return;
    this.status = next;
    if (next === "connected") return this.keepAlive();

    // Whatever comes next, the former socket has nothing more to say.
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
    // One answer serves all who ask at once.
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

export const liveSocket = new LiveSocket();
