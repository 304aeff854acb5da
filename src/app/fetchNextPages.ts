import { session } from "../api/Session";
import { prefetchHomeTabs } from "../features/feed/WaterfallHomePage";
import { savesData } from "../platform/networkType";
import { rest } from "../platform/rest";
import { VideoFeedPage, LoginPage, PostPage } from "./routes/nearPages";

/** By then the first page has what it needs from the network. */
const FIRST_REST_MS = 1000;
/** Between two pages. A scroll that begins meanwhile comes first. */
const REST_MS = 300;

/** Loads the code of the pages where the next tap is likely to lead, so that they arrive complete. */
export async function fetchNextPages(): Promise<void> {
  if (savesData()) return;
  await rest(FIRST_REST_MS);
  await VideoFeedPage.prefetch();
  await rest(REST_MS);
  await prefetchHomeTabs();
  await rest(REST_MS);
  await PostPage.prefetch();
  await rest(REST_MS);
  if (!session.isAuthenticated) await LoginPage.prefetch();
  await import("./shell/offerBeginnings");
  await import("./routes/routes.tsx?pages");
}
