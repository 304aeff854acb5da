import { pages } from "./PageStack";
import type { Visit } from "./RouteTable";

/** A page to go to, and what it is given there. */
export interface Target {
  readonly location: string;
  readonly args?: unknown;
}

/**
 * A page that takes more than its address can say. It stands beside the record that it takes, and is
 * the only way to open the page with one, so that opener and page agree on the type:
 *
 *     export const postPage = new Destination<PostVisit>(({ post }) => `/post/${segment(post.id)}`);
 *     void postPage.open({ post });
 *
 * A page found by its address alone, after a reload or through a link, is given nothing.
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
