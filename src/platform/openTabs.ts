/** Tells this tab apart from the others, and from itself before a reload. */
export const tabId: string = crypto.randomUUID();

const nameOf = (id: string) => `tab ${id}`;

// Holds a lock as long as the page lives, by which other tabs know that this one is open.
void navigator.locks.request(nameOf(tabId), () => new Promise(() => {}));

/** Returns those ids that belong to tabs which are still open. */
export async function openTabs(ids: readonly string[]): Promise<Set<string>> {
  const { held = [] } = await navigator.locks.query();
  const names = new Set(held.map(({ name }) => name));
  return new Set(ids.filter((id) => names.has(nameOf(id))));
}
