import { createRoot } from "react-dom/client";
import { session } from "../api/Session";
import { BrowserHistory } from "../kernel/BrowserHistory";
import { pages } from "../kernel/PageStack";
import { RouteTable } from "../kernel/RouteTable";
import { files } from "../platform/files";
import { errorCatcher } from "../services/ErrorCatcher";
import { GStorage } from "../storage/GStorage";
import "../ui/theme.css";
import { App } from "./App";
import { followSettings } from "./appearance";
import { installLoginRequest } from "./askForLogin";
import { routeService } from "./RouteService";
import { notFound, routes } from "./routes/routes";
import { shareLoginWithTabs } from "./shareLoginWithTabs";

/** Everything that must be there before the first page shows, and nothing else. */
export async function bootstrapApp(): Promise<void> {
  errorCatcher.install(window);
  // Nothing writes there before the first page.
  const emptied = files.temporary.clear().catch(() => {});

  await Promise.all([GStorage.init(), session.restoreV2AccessToken()]);
  await followSettings();
  shareLoginWithTabs();
  installLoginRequest();
  pages.start(new RouteTable(routes, notFound), new BrowserHistory());
  routeService.onInit();

  await emptied;
  createRoot(document.getElementById("root")!).render(<App />);
}
