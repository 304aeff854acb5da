/*
 * Checks three spellings that URL parsers read as `//` plus a host.
 */
import { expect, it } from "vitest";
import { ownMedia } from "./ownMedia";

it.each(["//", "/\\", "/\t/"])("takes no address that names a host after %j", (start) => {
  expect(ownMedia(`${start}any.host/media/a.png`)).toBeUndefined();
});
