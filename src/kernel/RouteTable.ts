import type { ReactElement } from "react";

export interface Visit {
  readonly location: string;
  /** The values of path segments such as ":postId", and those of the query. */
  readonly parameters: Readonly<Record<string, string>>;
  readonly arguments: unknown;
}

export interface Route {
  /** A path such as "/post/:postId", where ":postId" is a parameter. */
  readonly name: string;
  readonly build: (visit: Visit) => ReactElement;
  /** Whether the page has an iframe. The browser adds navigation in an iframe to the app's own history. */
  readonly hasFrame?: boolean;
  /** Whether the page is for people without the app. No home page is opened below it. */
  readonly standsAlone?: boolean;
  readonly needsNoConsent?: boolean;
  /** Called before the page is built, to load its data early. */
  readonly prepare?: (visit: Visit) => void;
}

export class RouteTable {
  constructor(
    readonly routes: readonly Route[],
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
