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
    return this.#guard !== undefined || this.hasBackStep || [...this.#signs].some((sign) => sign());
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

  async mayBeLeft(): Promise<boolean> {
    return this.#guard?.() ?? true;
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
