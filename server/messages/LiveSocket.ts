/*
 * Runs one WebSocket connection for one person. The first frame must carry a token of that person;
 * only then does the socket join the switchboard and accept other frames. Later frames, and
 * whatever comes through `send`, check the session afresh, so the socket closes once the session
 * has ended. Heartbeats are answered here, and the rest goes to the frame handler.
 */
import type { WebSocket } from "ws";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { Fields } from "../Fields";
import type { mediaAddresses } from "../mediaAddresses";
import { isModest } from "../readBodies";
import { flawed, refusalFrom } from "../Refusal";
import type { Session } from "../people/Sessions";
import type { Line } from "./Switchboard";

/** Browsers answer a ping by themselves. */
const PING_MS = 15_000;
const LONGEST_TOKEN = 2000;
/** Phones on slow lines lag behind by far less. */
const MOST_UNREAD_BYTES = 1024 * 1024;
/** Names the socket in the log of errors. */
export const FRAME = { method: "FRAME", url: "/ws" };

/**
 * The WebSocket standard leaves the codes from 4000 to 4999 to applications.
 */
const NOT_SIGNED_IN = 4401;

/** Handles what a signed-in person sends, except heartbeats. */
export type FrameHandler = (sender: Account, frame: Fields, line: Line) => void;

/** A socket for one person, whose id is in its address. */
export class LiveSocket implements Line {
  private login: Session | undefined;
  /** Whether the last ping was answered. */
  private isThere = true;

  constructor(
    private readonly socket: WebSocket,
    private readonly userId: string,
    private readonly backend: Backend,
    private readonly onFrame: FrameHandler,
    private readonly addresses: ReturnType<typeof mediaAddresses>,
  ) {
    const pings = setInterval(() => this.ping(), PING_MS);
    socket.on("pong", () => (this.isThere = true));
    socket.on("message", (data) => this.receive(String(data)));
    socket.on("close", () => {
      clearInterval(pings);
      backend.switchboard.disconnect(userId, this);
    });
  }

  send(frame: object): void {
    if (this.account) this.write(frame);
    else this.refuse();
  }

  /**
   * Each round first judges the previous ping: a peer that misses the one at 15 s is cut off at 30
   * s. A socket that hasn't signed in by the first round is cut off too.
   */
  private ping(): void {
    if (!this.isThere || !this.login) return this.socket.terminate();
    this.isThere = false;
    this.socket.ping();
  }

  /**
   * A failure thrown while a frame is handled becomes an error frame, and the socket stays open.
   */
  private receive(text: string): void {
    try {
      const frame = new Fields(readFrame(this.addresses.shorten(text)));
      if (!this.login) return this.authenticate(frame);
      const { account } = this;
      if (!account) return this.refuse();
      this.answer(account, frame);
    } catch (failure) {
      const { message, code } = refusalFrom(failure, FRAME);
      this.write({ type: "error", code, message });
    }
  }

  private authenticate(frame: Fields): void {
    const isLogin = frame.optionalText("type", 50) === "auth";
    const token = isLogin && frame.optionalText("token", LONGEST_TOKEN);
    const login = token ? this.backend.sessions.withAnyToken(token) : undefined;
    // Covers a missing token, an unknown one and one of another person alike.
    if (login?.accountId !== this.userId) return this.refuse();
    // Set before `connect`, since `send` closes a line that has no login.
    this.login = login;
    this.backend.switchboard.connect(this.userId, this);
    this.write({ type: "auth_ok" });
  }

  private answer(account: Account, frame: Fields): void {
    const type = frame.optionalText("type", 50);
    if (type === "ping") this.write({ type: "pong" });
    else if (type !== "pong") this.onFrame(account, frame, this);
  }

  private get account(): Account | undefined {
    const { accounts, sessions } = this.backend;
    return this.login && sessions.isLive(this.login) ? accounts.get(this.userId) : undefined;
  }

  private refuse(): void {
    this.socket.close(NOT_SIGNED_IN);
  }

  private write(frame: object): void {
    // The same frame object may go to several lines, so `phrase` gets a copy. Addresses are
    // completed in the finished JSON because the replacement looks for its quotes and escaped line
    // breaks.
    const phrased = this.backend.switchboard.phrase({ ...frame });
    this.socket.send(this.addresses.complete(JSON.stringify(phrased)));
    if (this.socket.bufferedAmount > MOST_UNREAD_BYTES) this.socket.terminate();
  }
}

function readFrame(text: string): unknown {
  // Checked on the raw text, so that a refused frame is never parsed.
  if (!isModest(text)) throw flawed("too many values");
  try {
    return JSON.parse(text);
  } catch {
    throw flawed("no JSON");
  }
}
