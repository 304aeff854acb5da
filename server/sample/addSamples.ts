import type { Backend } from "../Backend";
import { addSampleNotices } from "./notices";
import { addSamplePeople } from "./people";

/** By the name under which the store remembers that they were added. */
const SAMPLES = { people: addSamplePeople, notices: addSampleNotices };

/** Adds each kind of sample content once: what someone deletes stays deleted. */
export function addSamples(backend: Backend): void {
  const added = backend.store.collection("samples");
  for (const [id, add] of Object.entries(SAMPLES)) {
    if (added.get(id)) continue;
    backend.store.transaction(() => {
      add(backend);
      added.put({ id });
    });
  }
}
