/*
 * Draws coloured badges for HTTP methods and statuses, and lends the method colours to other tags.
 */
import type { CSSProperties } from "react";
import styles from "./Badge.module.css";

/** Dark enough for white text. */
const COLOURS: Record<string, string> = {
  GET: "#1b7f4d",
  POST: "#2464c8",
  PUT: "#b25000",
  DELETE: "#c0392b",
};

/**
 * An unknown or missing method gets grey.
 */
export const colourOf = (method: string | undefined) => COLOURS[method ?? ""] ?? "#6b6b72";

/**
 * The cast is needed because CSSProperties has no custom properties.
 */
const Badge = ({ colour, children }: { colour: string; children?: string | undefined }) => (
  <span className={styles.badge} style={{ "--colour": colour } as CSSProperties}>
    {children}
  </span>
);

export const MethodBadge = ({ method }: { method: string | undefined }) => (
  <Badge colour={colourOf(method)}>{method}</Badge>
);

/**
 * Always in the GET colour, as only successful calls set a status. False draws nothing.
 */
export const StatusBadge = ({ status }: { status: number | undefined }) =>
  status !== undefined && <Badge colour={COLOURS.GET!}>{`HTTP ${status}`}</Badge>;
