import { database } from "../platform/database";
import { Box } from "./Box";
import { type CompactWhen, Journal } from "./Journal";

/** Keeps the dead frames, which start-up has to read too, from outnumbering the entries. */
const outnumbered: CompactWhen = (entries, deletedEntries) =>
  deletedEntries > Math.max(10, entries);

/**
 * Opens boxes that share one database, all at the same time. A box that can't be read is left as it
 * is and opened anew in a spare database; without any database it lives in memory.
 */
export async function openBoxes<Name extends string>(
  databaseName: string,
  rules: Record<Name, CompactWhen | undefined>,
): Promise<Record<Name, Box>> {
  const names = Object.keys(rules) as Name[];
  const stores = Object.fromEntries(
    names.map((name) => [name, { keyPath: "id", autoIncrement: true }]),
  );
  const databases = [databaseName, `${databaseName}_spare`].map((name) => database(name, stores));

  async function open(name: Name): Promise<Box> {
    for (const connect of databases) {
      try {
        const journal = new Journal(connect, name, rules[name] ?? outnumbered);
        return new Box(await journal.load(), journal);
      } catch (error) {
        console.warn(`The box ${name} can't be opened`, error);
      }
    }
    return new Box();
  }

  const boxes = await Promise.all(names.map(async (name) => [name, await open(name)] as const));
  return Object.fromEntries(boxes) as Record<Name, Box>;
}
