import { runInAction } from "mobx";
import type { PageEntry } from "../kernel/PageEntry";
import { pages } from "../kernel/PageStack";
import type { ScriptWork } from "./ScriptWork";

/**
 * Acts as if the person were looking at the script, for tests without views. Mock `askToReplace` to answer.
 */
export function lookAt({ gate }: Pick<ScriptWork, "gate">): void {
  const page = { isPage: true } as PageEntry;
  runInAction(() => (pages.entries = [page]));
  gate.showOn(page);
}
