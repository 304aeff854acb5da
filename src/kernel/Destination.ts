import { pages } from "./PageStack";
import type { Visit } from "./RouteTable";

/** A page to open, with the arguments that it gets. */
export interface Target {
  readonly location: string;
  readonly args?: unknown;
}

/**
 * A page whose arguments don't fit into its address. It is declared beside the type of its arguments, and
 * pages are opened through it, so that the opener and the page agree on that type:
 *
 *     export const postPage = new Destination<PostVisit>(({ post }) => `/post/${segment(post.id)}`);
 *     void postPage.open({ post });
 *
 * A page that is opened by its address alone, as through a link, gets no arguments.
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
