import { session } from "../../api/Session";
import { OneAtATime } from "../../kernel/OneAtATime";

const starting = new OneAtATime();

/** Called by the create button. Asks a guest to log in, then offers the ways to begin. */
export async function startCreating(): Promise<void> {
  const begin = await starting.run(async () => {
    if (!(await session.login())) return undefined;
    const { offerBeginnings } = await import("./offerBeginnings");
    return offerBeginnings();
  });
  await begin?.();
}
