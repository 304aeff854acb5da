/**
 * Returns a function that numbers repeated ids: the second "a" becomes "a-2". Given the same ids in the same
 * order, it always returns the same.
 */
export function uniqueIds(): (id: string) => string {
  const taken = new Set<string>();
  return (id) => {
    let unique = id;
    for (let count = 2; taken.has(unique); count++) unique = `${id}-${count}`;
    taken.add(unique);
    return unique;
  };
}

/** Gives items an id from their content if they have none, or share it with others of the same page. */
export function withContentIds<Item extends { readonly id: string }>(
  items: readonly Item[],
): Item[] {
  const unique = uniqueIds();
  const isOwn = (id: string) => id !== "" && items.filter((item) => item.id === id).length === 1;
  const idOf = (item: Item) => (isOwn(item.id) ? item.id : JSON.stringify(item));
  return items.map((item) => ({ ...item, id: unique(idOf(item)) }));
}
