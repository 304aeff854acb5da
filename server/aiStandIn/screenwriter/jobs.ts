import { Projects } from "../../scripts/Projects";
import { Screenwriter } from "./Screenwriter";
import { MOST_EPISODES, wishedEpisodes } from "./story/readWish";
import { openStore, type Stored } from "../../store";

type Notes = Parameters<Screenwriter["writeEpisode"]>[2];

interface Copied {
  readonly accountId: string;
  /** The records that the job needs, by the name of their collection. */
  readonly copy: Readonly<Record<string, readonly Stored[]>>;
}

interface OutlineJob extends Copied {
  readonly wish: string;
  readonly projectId: string | undefined;
}

interface EpisodeJob extends Copied {
  readonly id: string;
  readonly notes: Notes;
}

const shortfallOf = (wish: string) =>
  wishedEpisodes(wish) > MOST_EPISODES
    ? `一次最多写 ${MOST_EPISODES} 集大纲。想接着写，请用“修改剧本”说：再写一集`
    : undefined;

export const JOBS = {
  outline: ({ accountId, wish, projectId, copy }: OutlineJob) =>
    withWriter(copy, (writer) => ({
      outline: writer.outlineFor(accountId, wish, projectId),
      message: shortfallOf(wish),
    })),

  planScene: ({ accountId, id, copy }: Copied & { readonly id: string }) =>
    withWriter(copy, (writer) => writer.planScene(accountId, id)),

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
function withWriter<Text>(copy: Copied["copy"], write: (writer: Screenwriter) => Text): Text {
  const store = openStore();
  try {
    for (const [name, documents] of Object.entries(copy))
      for (const document of documents) store.collection(name).put(document);
    return write(new Screenwriter(store, new Projects(store, Date.now)));
  } finally {
    store.close();
  }
}
