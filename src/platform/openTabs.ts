/** Tells this tab apart from the others, and from itself before a reload. */
export const tabId: string = crypto.randomUUID();

const nameOf = (id: string) => `tab ${id}`;

// Held for as long as the page lives.
void navigator.locks.request(nameOf(tabId), () => new Promise(() => {}));

/** Which of the tabs that called themselves so are still there. */
export async function openTabs(ids: readonly string[]): Promise<Set<string>> {
  const { held = [] } = await navigator.locks.query();
  const names = new Set(held.map(({ name }) => name));
  return new Set(ids.filter((id) => names.has(nameOf(id))));
}
