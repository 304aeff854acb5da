/** Outlines on a 24 × 24 grid. A dot is a line too short to see, drawn by its round cap. */
const paths = {
  play: "M8 5.5v13l10.5-6.5Z",
  pause: "M8.5 5.5v13M15.5 5.5v13",
  lock: "M6.5 11h11v9h-11zM8.75 11V8a3.25 3.25 0 0 1 6.5 0v3",
  unlock: "M6.5 11h11v9h-11zM8.75 11V8a3.25 3.25 0 0 1 6.3-1.1",
  volume: "M4 9.5v5h3.5L12 18.5v-13L7.5 9.5ZM15.5 9a4.2 4.2 0 0 1 0 6M18 6.5a7.8 7.8 0 0 1 0 11",
  muted: "M4 9.5v5h3.5L12 18.5v-13L7.5 9.5ZM16 9.5l5 5M21 9.5l-5 5",
  brightness:
    "M16 12a4 4 0 1 1-8 0 4 4 0 0 1 8 0ZM12 3v1.5M12 19.5V21M3 12h1.5M19.5 12H21M5.6 5.6l1.1 1.1M17.3 17.3l1.1 1.1M18.4 5.6l-1.1 1.1M6.7 17.3l-1.1 1.1",
  back: "M19.5 12h-15M10.5 6l-6 6 6 6",
  close: "M6 6l12 12M18 6L6 18",
  clear: "M8 8l8 8M16 8l-8 8",
  eye: "M2.5 12C4.6 8 8 5.75 12 5.75S19.4 8 21.5 12C19.4 16 16 18.25 12 18.25S4.6 16 2.5 12ZM15 12a3 3 0 1 1-6 0 3 3 0 0 1 6 0Z",
  eyeOff:
    "M2.5 9.5C4.8 12.8 8.1 14.5 12 14.5S19.2 12.8 21.5 9.5M12 14.5V18M6.9 13.3L5.2 16.3M17.1 13.3L18.8 16.3",
  check: "M4.5 12.5l5 5 10-11",
  checkCircle: "M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0ZM8 12.25l2.75 2.75L16 9.5",
  chevronRight: "M9 5.5l6.5 6.5L9 18.5",
  download: "M12 4v11M7 10.5l5 5 5-5M4.5 19.5h15",
  delete:
    "M4 6.5h16M9 6.5V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v1.5M6 6.5l.8 12a2 2 0 0 0 2 2h6.4a2 2 0 0 0 2-2l.8-12M10 11v5M14 11v5",
  warning: "M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0ZM12 7.5v5.25M12 16.25h.01",
  more: "M5 12h.01M5.5 12a.5.5 0 1 1-1 0 .5.5 0 0 1 1 0ZM12 12h.01M12.5 12a.5.5 0 1 1-1 0 .5.5 0 0 1 1 0ZM19 12h.01M19.5 12a.5.5 0 1 1-1 0 .5.5 0 0 1 1 0Z",
  search: "M18 11a7 7 0 1 1-14 0 7 7 0 0 1 14 0ZM16 16l4.25 4.25",
  person: "M16 8a4 4 0 1 1-8 0 4 4 0 0 1 8 0ZM4.5 20c.6-3.6 3.6-5.5 7.5-5.5s6.9 1.9 7.5 5.5",
  link: "M10 14a4 4 0 0 0 5.7 0l3-3A4 4 0 0 0 13 5.3l-1 1M14 10a4 4 0 0 0-5.7 0l-3 3A4 4 0 0 0 11 18.7l1-1",
  share: "M12 15V3.5M8 7l4-4 4 4M5 12v6.5A1.5 1.5 0 0 0 6.5 20h11a1.5 1.5 0 0 0 1.5-1.5V12",
  chat: "M12 4.5c-4.7 0-8.5 3-8.5 6.9 0 2.2 1.2 4.1 3 5.3L6 20l3.6-1.6c.8.2 1.6.3 2.4.3 4.7 0 8.5-3.2 8.5-7.3S16.7 4.5 12 4.5ZM8.75 11.5h.01M15.25 11.5h.01",
  moments:
    "M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0ZM14.1 8.4L19.2 17.3M9.9 8.4H20.3M7.8 12L13 3.1M9.9 15.6L4.8 6.7M14.1 15.6H3.7M16.2 12L11 20.9",
  report: "M5.5 20.5v-16M5.5 5c4.2-2 7 1.8 13 0v8.6c-6 1.8-8.8-2-13 0",
  block: "M21 12a9 9 0 1 1-18 0 9 9 0 0 1 18 0ZM5.7 5.7l12.6 12.6",
  picture:
    "M5 4.5h14A1.5 1.5 0 0 1 20.5 6v12a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 18V6A1.5 1.5 0 0 1 5 4.5ZM4 17l5-5 4.5 4.5M12 15l3.5-3.5L20 16M9.75 8.5a1 1 0 1 1-2 0 1 1 0 0 1 2 0Z",
  film: "M5 5.5h14A1.5 1.5 0 0 1 20.5 7v10a1.5 1.5 0 0 1-1.5 1.5H5A1.5 1.5 0 0 1 3.5 17V7A1.5 1.5 0 0 1 5 5.5ZM10 9v6l5-3Z",
  article:
    "M6.5 3.5h11A1.5 1.5 0 0 1 19 5v14a1.5 1.5 0 0 1-1.5 1.5h-11A1.5 1.5 0 0 1 5 19V5a1.5 1.5 0 0 1 1.5-1.5ZM8.5 8h7M8.5 12h7M8.5 16h4",
  write: "M4.5 19.5l1-4.5L16.5 4l3.5 3.5L9 18.5ZM14 6.5l3.5 3.5",
  grid: "M4.5 4.5h6v6h-6zM13.5 4.5h6v6h-6zM4.5 13.5h6v6h-6zM13.5 13.5h6v6h-6z",
  refresh: "M19.5 12a7.5 7.5 0 1 1-2.2-5.3L19.5 9M19.5 4.25V9h-4.75",
};

/**
 * Derived from the keys of `paths`, so a new outline extends this type and `iconNames` without
 * another edit, and a misspelt name doesn't compile. Removing or renaming a key breaks the build
 * wherever typed code still names it.
 */
export type IconName = keyof typeof paths;

/**
 * `Object.keys` is typed as `string[]`, since an object may hold more keys than its type tells.
 * The cast holds here because `paths` is a literal to which nothing is added. The names come in
 * the order in which `paths` lists them.
 */
export const iconNames = Object.keys(paths) as IconName[];

/**
 * `size` is the width and height in CSS pixels. The fixed `viewBox` scales the outline and its
 * stroke together: at 24 the lines are 1.8 pixels wide, at 48 they are 3.6.
 */
export function Icon({ name, size = 24 }: { name: IconName; size?: number }) {
  // Screen readers skip the icon, so a control that shows nothing else needs a label of its own.
  // The lines take the text colour of the surrounding element. Without a fill, closed shapes such
  // as `play` show as outlines. The round caps must stay: they turn the `h.01` lines in `warning`,
  // `more` and `chat` into visible dots.
  return (
    <svg
      aria-hidden
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth={1.8}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      <path d={paths[name]} />
    </svg>
  );
}
