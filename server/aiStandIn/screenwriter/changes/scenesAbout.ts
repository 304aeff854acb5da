/*
 * Finds which scenes a phrase means by comparing it with the text known about each scene.
 * Character names are split off and must all occur, while the rest of the phrase goes through
 * readings that run from literal to loose. One function returns every match; the other insists on
 * a single scene and otherwise throws a question that lists the candidates.
 */
import { sentencesOf } from "../story/sentencesOf";
import { occasionIn } from "../story/tales";
import { isSceneOf } from "../story/writeScenes";
import type { AppEpisode, AppScene, AppScript } from "./AppScript";
import { Declined } from "./Declined";

interface Located {
  readonly episode: AppEpisode;
  readonly scene: AppScene;
  readonly number: number;
}

export const placeOf = ({ episode, number }: Located): string =>
  `第${episode.episodeNumber}集第${number}场`;

const BETWEEN = /[和跟与在的了着去到把被，]/g;

/** One or two Chinese characters may occur in a text by chance. */
const FEWEST_SIGNS = 3;

type Reading = (what: string, told: string) => boolean;

/** The first reading that finds any scene counts. */
const READINGS: readonly Reading[] = [
  (what, told) => told.includes(what),
  (what, told) => occasionIn(what)?.words.test(told) ?? false,
  (what, told) => {
    // Word order is ignored: "在旧的码头" leaves 旧, 码 and 头, which may stand anywhere in the text.
    // "在码头" leaves two signs and fails here, so it depends on the earlier readings.
    const signs = [...what.replace(BETWEEN, "")];
    return signs.length >= FEWEST_SIGNS && signs.every((sign) => told.includes(sign));
  },
];

/** Finds the scenes that "码头", "雨夜", "林夏和周屿吵架" or "房东来赶人" may mean. */
export function scenesAbout(
  what: string,
  { characters }: AppScript,
  episodes: readonly AppEpisode[],
): readonly Located[] {
  const names = characters.flatMap(({ name }) => (name && what.includes(name) ? name : []));
  // "林夏和周屿吵架" becomes "和吵架" and then "吵架". A phrase made of names alone leaves nothing, which the
  // first reading finds in any text, so the names decide.
  const deed = names.reduce((rest, name) => rest.replace(name, ""), what).replace(/^[和跟与]+/, "");
  const scenes = episodes.flatMap((episode) =>
    episode.scenes.map((scene, index) => ({ episode, scene, number: index + 1 })),
  );
  // Each reading goes over all scenes, so one literal match anywhere rules out the looser matches
  // elsewhere.
  const found = READINGS.map((isMeant) =>
    scenes.filter((each) => {
      const told = toldIn(each);
      return names.every((name) => told.includes(name)) && isMeant(deed, told);
    }),
  );
  return found.find(({ length }) => length > 0) ?? [];
}

export function sceneAbout(
  what: string,
  script: AppScript,
  episodes: readonly AppEpisode[],
  exampleFor: (place?: string) => string,
): Located {
  const found = scenesAbout(what, script, episodes);
  const [meant, ...others] = found;
  if (meant && others.length === 0) return meant;
  const places = found.map(placeOf);
  throw new Declined(
    meant
      ? `“${what}”有 ${places.length} 场：${places.join("、")}，请说是哪一场`
      : `“${what}”是哪一场，我没有找到，请说第几集第几场`,
    exampleFor(places[0]),
  );
}

function toldIn({ episode, scene }: Located): string {
  const events = sentencesOf(episode.description ?? "").filter((event) => isSceneOf(event, scene));
  // The separating commas keep the end of one part and the start of the next from forming a word.
  // A missing part joins as nothing.
  return [scene.location, scene.timeOfDay, scene.description, ...events].join();
}
