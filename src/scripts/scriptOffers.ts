import { findScript, type ScriptMarketItem } from "../api/scriptMarket";
import { getEveryProject } from "../api/scripts/projects";
import { serverIdOf } from "../api/scripts/ScriptLinks";
import { OwnedList } from "../saved/OwnedList";

/** The offers that each person has made from this device, for servers that don't send `marketScriptId`. */
const offeredHere = new OwnedList("offered_scripts", (record) => ({
  id: record.text("id"),
  scriptId: record.text("scriptId"),
}));

export const noteOffer = (scriptId: string, { id }: ScriptMarketItem): Promise<void> =>
  offeredHere.change((offers) => [...offers.filter((offer) => offer.id !== id), { id, scriptId }]);

export async function findOffers(scriptId: string): Promise<readonly ScriptMarketItem[]> {
  const projectId = serverIdOf(scriptId);
  const project = (await getEveryProject()).find(({ id }) => id === projectId);
  const noted = offeredHere.read().filter((offer) => offer.scriptId === scriptId);
  const ids = new Set([...noted.map(({ id }) => id), project?.marketScriptId ?? []].flat());
  return (await Promise.all([...ids].map(findScript))).filter((offer) => offer !== undefined);
}
