import type { World } from "./worlds";

/** Puts a world's things and a cast's names into the plot's texts. */
export function teller(world: World, cast: readonly { name: string }[], idea: string) {
  const [A, B, C, D] = cast.map(({ name }) => name);
  const words: Record<string, string> = {
    A: A || "主角",
    B: B || "陌生人",
    C: C || "对手",
    D: D || "朋友",
    wish: world.wish,
    thing: world.thing,
    goal: world.goal,
    secret: world.secret,
  };
  return (text: string) =>
    text
      .replace("{idea}", () => idea)
      .replace(/\{(\w+)\}/g, (_, name: string) => words[name] ?? "");
}
