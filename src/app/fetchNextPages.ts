/*
 * Fetches the pages the user may open next, one at a time with rests between, unless data is to be
 * saved.
 */
import { session } from "../api/Session";
import { sideTabs } from "../features/feed/WaterfallHomePage";
import { savesData } from "../platform/networkType";
import { rest } from "../platform/rest";
import {
  CirclePage,
  LoginPage,
  MessagesPage,
  MyPage,
  PostPage,
  VideoFeedPage,
} from "./routes/nearPages";

const FIRST_REST_MS = 1000;
const REST_MS = 300;

export async function fetchNextPages(): Promise<void> {
  if (savesData()) return;
  await rest(FIRST_REST_MS);
  // Only guests are likely to need the login page.
  const guestPages = session.isAuthenticated ? [] : [LoginPage];
  const tabs = [CirclePage, MessagesPage, MyPage];
  // Likelier pages come first, since a failed fetch ends the run.
  for (const page of [VideoFeedPage, ...sideTabs, PostPage, ...guestPages, ...tabs]) {
    await page.prefetch();
    await rest(REST_MS);
  }
  await import("./shell/offerBeginnings");
  await import("./routes/routes.tsx?pages");
}
