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

/** Decides whether the page may be left. */
export type LeaveGuard = () => boolean | Promise<boolean>;

export interface PageController {
  /** Holds what the controller has started, and ends with the page. */
  readonly scope?: Scope;
  /** The page's result for its opener, unless the page closes with another one. */
  readonly result?: unknown;
  /** Whether the user has begun something on the page. Typed texts and picked files count without it. */
  readonly isBegun?: boolean;
  /** Whether all that was typed or chosen on the page outlives it, so that nobody is asked before leaving. */
  readonly isKept?: boolean;
  /**
   * Starts the controller's work. The constructor must start none, since React may create a view and drop it
   * again.
   */
  onOpen?(): void;
}

/** One page on the stack, from its opening until it is closed. */
export class PageEntry {
  readonly scope = new Scope();
  /** Resolves with the page's result, or with undefined, however the page is closed. */
  readonly closed: Promise<unknown>;
  /** True once the page has finished sliding in. Until then the page below still shows. */
  settled = false;
  /** False for a page that a reload restores below another one: its view is built only when it is needed. */
  isBuilt = false;
  /** The arguments that the page gets after a reload. */
  kept: unknown = undefined;
  /** The result for the opener when the page closes without one, as by a back button. */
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

  /** The address that brings this page back after a reload. Overlays and unnamed pages have none. */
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
   * Counts the page as begun while `isBegun` is true, until the returned function is called. Only the user
   * closes a begun page: `startAgain` opens its new page above it.
   */
  stayWhile(isBegun: () => boolean): () => void {
    this.#signs.add(isBegun);
    return () => void this.#signs.delete(isBegun);
  }

  /** Whether the user has begun something here. A page with a leave guard or a step to go back counts, too. */
  isBegun(): boolean {
    if (this.#guard || this.hasBackStep || this.wouldLose()) return true;
    return [...this.#signs].some((sign) => sign()) || this.#hasController("isBegun");
  }

  /** Asks the controller whether something is begun or kept, until the returned function is called. */
  follow(controller: PageController): () => void {
    this.#controllers.add(controller);
    return () => void this.#controllers.delete(controller);
  }

  /** Sets the function that tells whether a field holds other text than it was opened with. */
  followFields(isTyped: () => boolean): void {
    this.#isTyped = isTyped;
  }

  /** Notes that somebody has picked a file for the page. */
  notePicked(): void {
    this.#hasPicked = true;
  }

  /** Whether closing the page would lose something that the user has typed or chosen. */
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

  /** Takes the page's own step back, if there is one, and tells whether there was. */
  stepBack(): boolean {
    const step = this.#backStep;
    step?.();
    return step !== undefined;
  }

  /** Lets the page's guard decide. Without a guard, calls `ask` only if the user would lose something. */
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
