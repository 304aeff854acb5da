import { action, makeObservable, observable } from "mobx";
import type { ReactElement } from "react";
import type { Transition, Visit } from "./RouteTable";
import { Scope } from "./Scope";

export interface PageContent {
  /** A page covers what lies below it; an overlay lets it show through. */
  readonly kind: "page" | "overlay";
  readonly build: (visit: Visit) => ReactElement;
  readonly transition: Transition;
  /** The route's name, for pages that have one. */
  readonly route?: string;
  readonly standsAlone?: boolean;
  readonly needsNoConsent?: boolean;
  readonly visit: Visit;
}

/** Answers whether the page may be left. */
export type LeaveGuard = () => boolean | Promise<boolean>;

export interface PageController {
  /** What the controller starts; ends with the page. */
  readonly scope?: Scope;
  /** What the page's opener gets, unless the page closes with something else. */
  readonly result?: unknown;
  /** Somebody has begun something there. Texts and picked files are noticed anyway. */
  readonly isBegun?: boolean;
  /** Nothing that was typed or chosen there is lost with the page, so that nobody needs to be asked. */
  readonly isKept?: boolean;
  /** Begins its work. The constructor starts nothing, since a view may be drawn more than once before it stays. */
  onOpen?(): void;
}

/** One page on the stack, from its opening until it is closed. */
export class PageEntry {
  readonly scope = new Scope();
  /** Resolves with the page's result, or with nothing, however the page ends. */
  readonly closed: Promise<unknown>;
  /** True once the page has arrived; until then the page below still shows. */
  settled = false;
  /** A page that a reload brings back under another one has no view until it is needed. */
  isBuilt = false;
  /** What a reload gives the page back as its arguments. */
  kept: unknown = undefined;
  /** What the opener gets when the page closes by a back button, which has nothing to say. */
  result: unknown = undefined;
  #guard: LeaveGuard | undefined;
  #backStep: (() => void) | undefined;
  readonly #signs = new Set<() => boolean>();
  readonly #controllers = new Set<PageController>();
  #isTyped = () => false;
  #hasPicked = false;
  #resolve!: (result: unknown) => void;

  constructor(
    readonly content: PageContent,
    readonly key: string = crypto.randomUUID(),
  ) {
    this.closed = new Promise((resolve) => (this.#resolve = resolve));
    makeObservable(this, {
      settled: observable,
      settle: action,
      isBuilt: observable,
      build: action,
    });
  }

  get isPage(): boolean {
    return this.content.kind === "page";
  }

  /** Where a reload finds this page again; overlays and unnamed pages have no such place. */
  get location(): string | undefined {
    return this.content.route && this.content.visit.location;
  }

  /** Asks `guard` before a back button closes the page, until the returned function is called. */
  guardWith(guard: LeaveGuard): () => void {
    this.#guard = guard;
    return () => {
      if (this.#guard === guard) this.#guard = undefined;
    };
  }

  /**
   * Keeps the page open for what somebody has begun there, unless they leave it themselves, until the
   * returned function is called.
   */
  stayWhile(isBegun: () => boolean): () => void {
    this.#signs.add(isBegun);
    return () => void this.#signs.delete(isBegun);
  }

  /** A page that asks before it is left, or is in the middle of its steps, holds something too. */
  isBegun(): boolean {
    if (this.#guard || this.hasBackStep || this.wouldLose()) return true;
    return [...this.#signs].some((sign) => sign()) || this.#hasController("isBegun");
  }

  /** Learns from them what somebody does on the page, until the returned function is called. */
  follow(controller: PageController): () => void {
    this.#controllers.add(controller);
    return () => void this.#controllers.delete(controller);
  }

  /** `isTyped` tells whether a field holds other words than those that it came with. */
  followFields(isTyped: () => boolean): void {
    this.#isTyped = isTyped;
  }

  /** Notes that somebody has picked a file for the page. */
  notePicked(): void {
    this.#hasPicked = true;
  }

  /** Whether something was typed or chosen that is gone once the page has closed. */
  wouldLose(): boolean {
    if (this.#hasController("isKept")) return false;
    return this.#isTyped() || this.#hasPicked || this.#hasController("isBegun");
  }

  #hasController(sign: "isBegun" | "isKept"): boolean {
    return [...this.#controllers].some((controller) => controller[sign]);
  }

  /** Makes a back button take `step` inside the page, until the returned function is called. */
  stepBackWith(step: () => void): () => void {
    this.#backStep = step;
    return () => {
      if (this.#backStep === step) this.#backStep = undefined;
    };
  }

  get hasBackStep(): boolean {
    return this.#backStep !== undefined;
  }

  /** Takes the step back that the page has of its own. Says whether there was one. */
  stepBack(): boolean {
    const step = this.#backStep;
    step?.();
    return step !== undefined;
  }

  /** Its guard knows best. Without one, `ask` is to ask whoever would lose something. */
  async mayBeLeft(ask: LeaveGuard): Promise<boolean> {
    if (this.#guard) return this.#guard();
    return !this.wouldLose() || ask();
  }

  settle(): void {
    this.settled = true;
  }

  build(): void {
    this.isBuilt = true;
  }

  finish(result: unknown): void {
    this.scope.end();
    this.#resolve(result ?? this.result);
  }
}
