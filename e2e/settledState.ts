import type { BrowserContext, Page } from "@playwright/test";

type State = Awaited<ReturnType<BrowserContext["storageState"]>>;

/** The shape of a stored database, which Playwright's types leave out. */
interface Database {
  readonly name: string;
  readonly stores: readonly { readonly records: readonly { readonly key?: unknown }[] }[];
}

/** Matches the entries that tell that the user has accepted the terms and seen the check-in popup. */
const KEPT = /^(has_app|privacyAccepted|checkInAutoPopupDate)/;

/** The stored state by day, since the check-in popup comes back each day. */
const known = new Map<string, State>();
const today = () => new Date().toDateString();

/**
 * Prepares the browser so that the page opens with the terms accepted and the check-in popup seen. Returns
 * false if no such state is stored yet.
 */
export async function beginSettled(page: Page): Promise<boolean> {
  const state = known.get(today());
  if (!state) return false;
  const context = page.context();
  const { origin } = new URL((await context.request.head("/")).url());
  const origins = state.origins.map((each) => ({ ...each, origin }));
  await context.setStorageState({ ...state, origins });
  return true;
}

export async function rememberSettled(page: Page): Promise<void> {
  const { origins } = await page.context().storageState({ indexedDB: true });
  known.set(today(), {
    cookies: [],
    origins: origins.map((each) => {
      const { indexedDB = [] } = each as { indexedDB?: readonly Database[] };
      return {
        origin: each.origin,
        localStorage: each.localStorage.filter(({ name }) => KEPT.test(name)),
        indexedDB: indexedDB.filter(({ name }) => name === "boxes").map(onlyKept),
      };
    }),
  });
}

const onlyKept = (database: Database): Database => ({
  ...database,
  stores: database.stores.map((store) => ({
    ...store,
    records: store.records.filter(({ key }) => KEPT.test(String(key))),
  })),
});
