import type { BrowserContext, Page } from "@playwright/test";

type State = Awaited<ReturnType<BrowserContext["storageState"]>>;

/** The runner's types leave out how it gives these. */
interface Database {
  readonly name: string;
  readonly stores: readonly { readonly records: readonly { readonly key?: unknown }[] }[];
}

/** What the phone has of somebody who has agreed to the terms, and waved off the day's reminder. */
const KEPT = /^(has_app|privacyAccepted|checkInAutoPopupDate)/;

/** Each worker goes through both questions once a day. */
const known = new Map<string, State>();
const today = () => new Date().toDateString();

/** Tells whether the page begins with both behind it. */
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
