/**
 * Returns a function that numbers repeated ids: the second "a" becomes "a-2". Given the same ids in the same
 * order, it always returns the same.
 */
export function uniqueIds(): (id: string) => string {
  const counts = new Map<string, number>();
  return (id) => {
    const count = (counts.get(id) ?? 0) + 1;
    counts.set(id, count);
    return count > 1 ? `${id}-${count}` : id;
  };
}

/** Gives items without an id one from their content. */
export function withContentIds<Item extends { readonly id: string }>(
  items: readonly Item[],
): Item[] {
  const unique = uniqueIds();
  return items.map((item) => ({ ...item, id: unique(item.id || JSON.stringify(item)) }));
}
