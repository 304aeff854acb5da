/**
 * The floors are the folders in `src/`, except for `worker/`. A file may import from its own floor
 * and from those listed above it. Features never import each other.
 */
const FLOORS = [
  "kernel",
  "platform",
  "storage",
  "api",
  "saved",
  "i18n",
  "ui",
  "media",
  "upload",
  "services",
  "player",
  "posts",
  "generation",
  "scripts",
  "chat",
  "features",
  "app",
];

/** For ".../src/features/login/LoginPage.tsx", the floor is "features" and the room "login". */
function placeOf(file) {
  // The room is optional: "/src/ui/Button.tsx" gives the floor "ui" alone. A file directly in
  // `src/` has no folder to match, and `worker` isn't in `FLOORS`, so both yield undefined and go
  // unchecked.
  const inside = file.replaceAll("\\", "/").match(/\/src\/([^/]+)\/(?:([^/]+)\/)?/);
  if (!inside || !FLOORS.includes(inside[1])) return undefined;
  return { floor: inside[1], room: inside[1] === "features" ? inside[2] : undefined };
}

/**
 * A higher index means further down the list. From "ui" (6) to "chat" (14) is reported, from
 * "chat" to "ui" is not. Rooms are undefined outside of features, so the second check concerns
 * only them.
 */
function problemWith(from, to) {
  if (FLOORS.indexOf(to.floor) > FLOORS.indexOf(from.floor))
    return `src/${from.floor} must not know src/${to.floor}: announce an event, or move the shared piece up.`;
  if (from.room !== to.room && from.floor === to.floor)
    return `The feature "${from.room}" must not know "${to.room}": meet by route name, or move the shared piece up.`;
  return undefined;
}

const noClimbingDown = {
  create(context) {
    const from = placeOf(context.filename);
    if (!from) return {};

    function check(node) {
      // An export without `from` has no source, and a computed `import()` has no plain value; both
      // are passed over.
      const source = node.source?.value;
      if (typeof source !== "string" || !source.startsWith(".")) return;
      // Resolves the path as a URL: "../chat/send" in "/src/ui/Button.tsx" becomes
      // "/src/chat/send", from which `placeOf` can read the floor.
      const to = placeOf(new URL(source, `file://${context.filename}`).pathname);
      const message = to && problemWith(from, to);
      if (message) context.report({ node: node.source, message });
    }

    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

const CLOCK = "kernel/clock.ts";
/** Files besides `CLOCK` that may read the phone's clock. */
const OWN_TIME = /\.test\.ts|\/test[A-Z]\w+\.ts|\/src\/(?:worker|app\/gallery)\//;

/** The phone's clock can be wrong. */
const oneClock = {
  create(context) {
    const file = context.filename.replaceAll("\\", "/");
    if (!placeOf(file) || file.endsWith(CLOCK) || OWN_TIME.test(file)) return {};
    const report = (node) =>
      context.report({ node, message: `Take the time from \`now()\` in src/${CLOCK}.` });

    return {
      MemberExpression(node) {
        if (node.object.name === "Date" && node.property.name === "now") report(node);
      },
      NewExpression(node) {
        // `new Date(time)` only converts a given time and stays allowed. Without arguments, it
        // reads the clock.
        if (node.callee.name === "Date" && node.arguments.length === 0) report(node);
      },
    };
  },
};

const DATABASES = "/src/platform/database.ts";

const oneWayToDatabases = {
  create(context) {
    const file = context.filename.replaceAll("\\", "/");
    if (!file.includes("/src/") || file.endsWith(DATABASES) || file.includes(".test.")) return {};
    const message = `Use database() of ${DATABASES}: a page that is left must keep nothing open.`;
    // Makes a visitor that compares a node's source text with `text`. In `indexedDB.open("a")`,
    // the part before the bracket is a node of its own and matches exactly.
    const forbid = (text) => (node) => {
      if (context.sourceCode.getText(node) === text) context.report({ node, message });
    };
    return { ImportSpecifier: forbid("openDB"), MemberExpression: forbid("indexedDB.open") };
  },
};

/**
 * Input types that hold no typed text, so there is nothing to lose.
 */
const UNTYPED = new Set(["checkbox", "radio", "range", "file"]);

/** With text fields from outside `src/ui/form/`, the app might not ask before unsaved text is lost. */
const ownFields = {
  create(context) {
    const file = context.filename.replaceAll("\\", "/");
    if (!placeOf(file) || file.includes("/src/ui/form/")) return {};
    const message = "Take a field of src/ui/form/: it notes what was typed.";
    return {
      JSXOpeningElement(node) {
        // Reads an attribute written as plain text. A missing one gives undefined, as does
        // `type={kind}`, and spread attributes have no name to match. An `<input>` without a type
        // therefore counts as a text field.
        const value = (name) =>
          node.attributes.find((attribute) => attribute.name?.name === name)?.value?.value;
        const isField = node.name.name === "textarea" || node.name.name === "input";
        // A field with a literal `autoComplete`, such as "username", is let through.
        if (isField && !UNTYPED.has(value("type")) && !value("autoComplete"))
          context.report({ node, message });
      },
    };
  },
};

export default {
  meta: { name: "house" },
  rules: {
    "no-climbing-down": noClimbingDown,
    "one-clock": oneClock,
    "own-fields": ownFields,
    "one-way-to-databases": oneWayToDatabases,
  },
};
