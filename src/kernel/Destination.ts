import { pages } from "./PageStack";
import type { Visit } from "./RouteTable";

export interface Target {
  readonly location: string;
  readonly args?: unknown;
}

/**
 * A page that takes arguments besides its address:
 *
 *     export const chatPage = new Destination<ChatVisit>(({ peerId }) => `/chat/${segment(peerId)}`);
 *     void chatPage.open({ peerId });
 *
 * A page that is opened by its address alone gets no arguments.
 */
export class Destination<Args extends object> {
  readonly #locate: (args: Args) => string;

  constructor(locate: (args: Args) => string) {
    this.#locate = locate;
  }

  to(args: Args): Target {
    return { location: this.#locate(args), args };
  }

  open<Result>(args: Args): Promise<Result | undefined> {
    return pages.open(this.#locate(args), args);
  }

  given({ arguments: args }: Pick<Visit, "arguments">): Args | undefined {
    return args as Args | undefined;
  }
}
