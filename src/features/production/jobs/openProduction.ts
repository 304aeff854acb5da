import { session } from "../../../api/Session";
import { KeyedQueue } from "../../../kernel/KeyedQueue";
import { openScript } from "../../../scripts/openScript";
import { JobBook } from "./JobBook";
import { Production } from "./Production";

const productions = new Map<string, Production>();
const openings = new KeyedQueue();

/** Also resumes the script's jobs that haven't failed. The page must call `leave` when it closes. */
export function openProduction(scriptId: string): Promise<Production> {
  const owner = session.currentUser?.id;
  const key = `${scriptId} ${owner}`;
  return openings.run(key, async () => {
    let production = productions.get(key);
    if (!production) {
      production = await begin(scriptId, owner);
      productions.set(key, production);
      production.scope.add(() => productions.delete(key));
    }
    production.enter();
    production.resume();
    return production;
  });
}

async function begin(scriptId: string, owner: string | undefined): Promise<Production> {
  const production = new Production(await openScript(scriptId), new JobBook(scriptId, owner));
  // Otherwise the production's requests could be sent in somebody else's name.
  production.scope.add(session.onPersonChange(() => production.scope.end()));
  return production;
}
