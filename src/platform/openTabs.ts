/** The id of this tab. It changes with every reload. */
export const tabId: string = crypto.randomUUID();

const nameOf = (id: string) => `tab ${id}`;

// Holds a lock until the page closes. By the lock, other tabs know that this one is open.
void navigator.locks.request(nameOf(tabId), () => new Promise(() => {}));

export async function openTabs(ids: readonly string[]): Promise<Set<string>> {
  const { held = [] } = await navigator.locks.query();
  const names = new Set(held.map(({ name }) => name));
  return new Set(ids.filter((id) => names.has(nameOf(id))));
}
