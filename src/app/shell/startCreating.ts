import { session } from "../../api/Session";
import { OneAtATime } from "../../kernel/OneAtATime";

const starting = new OneAtATime();

/** The create button: a guest logs in first, then the sheet offers the ways to begin. */
export async function startCreating(): Promise<void> {
  const begin = await starting.run(async () => {
    if (!(await session.login())) return undefined;
    const { offerBeginnings } = await import("./offerBeginnings");
    return offerBeginnings();
  });
  await begin?.();
}
