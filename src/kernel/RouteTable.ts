import type { ReactElement } from "react";

/** One opening of a route: what its name carried, and the object that came with it. */
export interface Visit {
  /** The full name as opened, with its query. */
  readonly location: string;
  /** Path segments that the route names with a colon, and the query. */
  readonly parameters: Readonly<Record<string, string>>;
  readonly arguments: unknown;
}

/** How a page arrives; it leaves the same way. */
export type Transition = "zoom" | "slide" | "fade";

export interface Route {
  /** A path; a segment such as ":postId" becomes a parameter. */
  readonly name: string;
  readonly build: (visit: Visit) => ReactElement;
  readonly transition?: Transition;
  /** People take steps in a frame there, which the browser counts among its own. */
  readonly hasFrame?: boolean;
  /** Made for people who don't have the app: an address opens it without the home page below. */
  readonly standsAlone?: boolean;
  /** May be read before the person has agreed to anything. */
  readonly needsNoConsent?: boolean;
  /** Begins what the page will need, while its code may still be on its way. */
  readonly prepare?: (visit: Visit) => void;
}

export class RouteTable {
  constructor(
    readonly routes: readonly Route[],
    /** Shown for a name that no route has. */
    readonly notFound: Route,
  ) {}

  find(location: string): { route: Route; parameters: Record<string, string> } {
    const [path = "", query = ""] = splitOnce(location, "?");
    const queryParameters = Object.fromEntries(new URLSearchParams(query));

    for (const route of this.routes) {
      const pathParameters = matchPath(route.name, path);
      if (pathParameters) return { route, parameters: { ...queryParameters, ...pathParameters } };
    }
    return { route: this.notFound, parameters: queryParameters };
  }
}

function matchPath(pattern: string, path: string): Record<string, string> | undefined {
  const wanted = pattern.split("/");
  const given = path.split("/");
  if (wanted.length !== given.length) return undefined;

  const parameters: Record<string, string> = {};
  for (const [index, segment] of wanted.entries()) {
    const value = given[index] ?? "";
    if (segment.startsWith(":")) parameters[segment.slice(1)] = decodeSegment(value);
    else if (segment !== value) return undefined;
  }
  return parameters;
}

function decodeSegment(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
}

function splitOnce(text: string, separator: string): string[] {
  const at = text.indexOf(separator);
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + separator.length)];
}
