import { Refusal } from "../../Refusal";
import { type AppScript, EPISODE, episodeIn, readScript } from "./AppScript";
import { addCharacter } from "./addCharacter";
import { changeGenre } from "./changeGenre";
import { addEpisode, addOwnScene, changeMood, removeScene } from "./changeScenes";
import { changePlace, changeTitle, changeTrait, replaceWords } from "./changeWords";

/** Gives the changed script, or nothing where something else was asked for. */
type Change = (script: AppScript, instructions: string) => AppScript | undefined;

const CHANGES: readonly Change[] = [
  addEpisode,
  addCharacter,
  changeTrait,
  changeTitle,
  changePlace,
  replaceWords,
  removeScene,
  changeGenre,
  changeMood,
  addOwnScene,
];

/** Changes a script as told, and gives its texts with those episodes that changed. */
export function rewriteScript(sent: unknown, instructions: string) {
  const script = readScript(sent);
  const { episodes, ...texts } = changed(script, instructions.trim());
  return {
    title: texts.title,
    overview: texts.description,
    genre: texts.genre,
    characters: texts.characters,
    episodes: episodes
      .filter((episode, index) => !isSame(episode, script.episodes[index]))
      .map(({ episodeNumber, id, title, description, scenes }) => ({
        episode_number: episodeNumber,
        id,
        title,
        summary: description,
        scenes,
      })),
  };
}

function changed(script: AppScript, instructions: string): AppScript {
  const [named] = EPISODE.exec(instructions) ?? [];
  if (named && !episodeIn(script, instructions)) throw new Refusal(422, `剧本里没有${named}`);
  for (const change of CHANGES) {
    const result = change(script, instructions);
    if (result) return result;
  }
  throw new Refusal(422, "没看懂要怎么改，可以说得具体些，比如：把第三集的结尾改得更悲伤");
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
