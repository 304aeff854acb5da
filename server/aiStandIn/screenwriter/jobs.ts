import { Projects } from "../../scripts/Projects";
import { Screenwriter } from "./Screenwriter";
import { openStore, type Stored } from "../../store";

type Notes = Parameters<Screenwriter["writeEpisode"]>[2];

interface EpisodeJob {
  readonly accountId: string;
  readonly id: string;
  readonly notes: Notes;
  /** The records that the job needs, by the name of their collection. */
  readonly copy: Readonly<Record<string, readonly Stored[]>>;
}

export const JOBS = {
  rewrite: ({
    script,
    instructions,
  }: {
    readonly script: unknown;
    readonly instructions: string;
  }) => withWriter({}, (writer) => writer.rewrite(script, instructions)),

  writeEpisode: ({ accountId, id, notes, copy }: EpisodeJob) =>
    withWriter(copy, (writer) => writer.writeEpisode(accountId, id, notes)),
};

/** Gives the screenwriter a store of its own in memory. */
function withWriter<Text>(copy: EpisodeJob["copy"], write: (writer: Screenwriter) => Text): Text {
  const store = openStore();
  try {
    for (const [name, documents] of Object.entries(copy))
      for (const document of documents) store.collection(name).put(document);
    return write(new Screenwriter(store, new Projects(store, Date.now)));
  } finally {
    store.close();
  }
}
