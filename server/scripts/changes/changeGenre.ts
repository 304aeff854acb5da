import { isOpener } from "../story/plotFor";
import { taleFor } from "../story/readWish";
import { TALES } from "../story/tales";
import { patternOf } from "../story/patternOf";
import { ideaOf } from "../story/teller";
import { outlineOf } from "../story/writeOutline";
import { writeScenes } from "../story/writeScenes";
import { type AppScript, EPISODE } from "./AppScript";
import { asNew } from "./changeScenes";

const GENRE = /(?:改|换|变|写)(?:成|为)(?!.*(?:结尾|结局))(.{1,12})/;

/** Tells the same idea with the same people anew, as another kind of story. */
export function changeGenre(script: AppScript, instructions: string): AppScript | undefined {
  const [, wanted = ""] = GENRE.exec(instructions) ?? [];
  const tale = taleFor(wanted);
  if (EPISODE.test(instructions) || !wanted.match(tale.kinds)) return undefined;

  const former = script.title ?? "";
  const isOwnTitle = !TALES.some(({ titles }) =>
    titles.some((title) => patternOf(title).exec(former)?.[0] === former),
  );
  const idea = ideaOf(script.description ?? "");
  const outline = outlineOf(
    {
      tale,
      idea: idea && !isOpener(idea) ? idea : undefined,
      title: isOwnTitle && former ? former : undefined,
      episodeCount: script.episodes.length,
      names: script.characters.map(({ name = "" }) => name),
    },
    former + instructions,
  );
  const { genre, overview, title } = outline;
  const characters = script.characters.map((player, index) => ({
    ...player,
    ...outline.characters[index],
  }));
  const episodes = script.episodes.map((episode, index) => {
    const told = outline.episodes[index];
    if (!told) return episode;
    const chapter = {
      genre,
      overview,
      cast: characters,
      title: told.title,
      description: told.summary,
    };
    const scenes = episode.scenes.length > 0 ? writeScenes(chapter).map(asNew) : [];
    return { ...episode, title: told.title, description: told.summary, scenes };
  });
  return { ...script, title, genre, description: overview, characters, episodes };
}
