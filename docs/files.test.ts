/*
 * Checks that the source paths quoted in backticks in the documents exist, seen from the directory
 * the tests run in.
 */
import { existsSync, readFileSync } from "node:fs";
import { expect, it } from "vitest";

const FILE = /`((?:docs|e2e|lint|server|src)\/[\w/.-]+\.\w+)`/g;

it.each(["README.md", "docs/decisions.md", "docs/own-server.md", "docs/rules.md", "docs/words.md"])(
  "%s names files that are there",
  (document) => {
    const files = Array.from(readFileSync(document, "utf8").matchAll(FILE), ([, file]) => file!);
    // Without a match, the check below would pass on an empty list.
    expect(files).not.toEqual([]);
    expect(files.filter((file) => !existsSync(file))).toEqual([]);
  },
);
