import type { ReactElement, ReactNode } from "react";

type PlainElement = ReactElement<Readonly<Record<string, unknown>> & { children?: ReactNode }>;

/**
 * Turns a view into DOM elements without React. The view must have no event handlers, and its components no
 * hooks.
 */
export function drawView(view: PlainElement): HTMLElement {
  const { type, props } = view;
  if (typeof type === "function")
    return drawView((type as (given: unknown) => PlainElement)(props));

  const { children, className, ...attributes } = props;
  const element = document.createElement(type);
  element.className = String(className ?? "");
  for (const [name, value] of Object.entries(attributes))
    if (value !== undefined) element.setAttribute(name, String(value));
  const shown = [children].flat().filter((child) => Boolean(child) || child === 0);
  element.append(
    ...shown.map((child) =>
      typeof child === "object" ? drawView(child as PlainElement) : String(child),
    ),
  );
  return element;
}
