import type { Backend } from "../Backend";
import { neighbours, SAMPLE_PEOPLE } from "./people";

/** How many neighbours bought each face on offer, which then begins again: the newest isn't the most loved. */
const SALES = [1, 4, 0, 6, 2, 3, 5];

/** The market's best sellers. The first of the sample people has the first of them. */
export function addSampleFaceSales({ faces, market }: Backend): void {
  const offered = faces.onOffer();
  for (const [index, { id: wareId, ownerId: sellerId, name }] of offered.entries())
    for (const { id } of neighbours.slice(0, SALES[index % SALES.length]))
      market.handOver(id, { wareId, sellerId }, `sample-${id}-${wareId}`, 0, name);

  const [reader] = SAMPLE_PEOPLE;
  const loved = faces.onOffer().find(({ ownerId }) => ownerId !== reader.id);
  if (!loved) return;
  const goods = { wareId: loved.id, sellerId: loved.ownerId };
  market.handOver(reader.id, goods, `sample-${loved.id}`, 0, loved.name);
}
