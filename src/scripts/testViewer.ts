import { runInAction } from "mobx";
import type { PageEntry } from "../kernel/PageEntry";
import { pages } from "../kernel/PageStack";
import type { ScriptWork } from "./ScriptWork";

/** Has somebody look at the script, for tests without views. Mock `askToReplace` to answer for them. */
export function lookAt({ gate }: Pick<ScriptWork, "gate">): void {
  const page = { isPage: true } as PageEntry;
  runInAction(() => (pages.entries = [page]));
  gate.showOn(page);
}
