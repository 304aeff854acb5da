/*
 * Shows a tab of the home page: within the shell if that is the only page, otherwise by starting
 * the page stack again at "/home". An index that names no tab is ignored.
 */
import type { HomeVisit } from "../../api/loginPage";
import { pages } from "../../kernel/PageStack";
import { services } from "../../kernel/ServiceLocator";
import { TabShellController } from "../shell/TabShellController";
import { TAB_COUNT } from "../shell/destinations";

export function navigateToMainTab(index: number, tabArguments?: unknown): void {
  if (!Number.isInteger(index) || index < 0 || index >= TAB_COUNT) return;
  const shell = services.maybe(TabShellController);
  const visit = { selectedIndex: index, tabArguments } satisfies HomeVisit;
  if (shell && pages.entries.length === 1) shell.showTab(index, tabArguments);
  else pages.startAgain("/home", visit);
}
