/*
 * Runs the writer's jobs of outlining, writing scenes, planning shots and rewriting, and passes
 * each on to a story or change module. Every job first refuses a text that holds the failing word,
 * before anything is written for it. Outlining and rewriting also try `answerTalk`: an outline
 * turns its answer into a 422 refusal, while a rewrite returns it as a message beside a script
 * with no episodes. Nothing is remembered between calls, so a story continues only from the script
 * that was sent.
 */
import { Refusal } from "../../Refusal";
import type { Scene } from "../../scripts/Project";
import { type AppScript, readScript } from "./changes/AppScript";
import { rewriteScript } from "./changes/rewriteScript";
import { planShots } from "./story/planShots";
import { readNextWish, type Story } from "./story/readNextWish";
import { MOST_EPISODES, wishedEpisodes } from "./story/readWish";
import { outlineOf, writeOutline } from "./story/writeOutline";
import { type Chapter, writeScenes } from "./story/writeScenes";
import { answerTalk } from "./talk/answerTalk";
import { isPlainQuestion } from "./talk/smallTalk";

/** Writing fails for a text with this word, so that failures can be tried out. */
const FAILING = "演示失败";

type Script = Omit<AppScript, "characters"> & Pick<Story, "title" | "genre" | "characters">;

export const JOBS = {
  /** Continues the story of the script, if there is one. */
  outline({ wish, script }: { wish: string; script?: Script | undefined }) {
    refuseFailing(wish);
    const answer = answerTalk(wish, script ?? { characters: [], episodes: [] });
    if (answer) throw new Refusal(422, answer);
    // A script without episodes counts as not begun, and then only the wish reaches
    // `writeOutline`, not the script's title or characters.
    const isBegun = script && script.episodes.length > 0;
    const message =
      wishedEpisodes(wish) > MOST_EPISODES
        ? `一次最多写 ${MOST_EPISODES} 集大纲。想接着写，请用“修改剧本”说：再写一集`
        : undefined;
    return { outline: isBegun ? nextOutline(script, wish) : writeOutline(wish), message };
  },

  writeScenes(chapter: Chapter) {
    refuseFailing(chapter.title + chapter.description);
    return writeScenes(chapter);
  },

  planShots({ scene, genre }: { scene: Scene; genre: string }) {
    refuseFailing(scene.description);
    return planShots(scene, genre);
  },

  rewrite({ script: sent, instructions }: { script: unknown; instructions: string }) {
    refuseFailing(instructions);
    // A plain question is answered before a change is tried. If `answered` finds no reply, the
    // rewrite still goes ahead.
    const asked = isPlainQuestion(instructions) && answered(sent, instructions);
    if (asked) return asked;
    try {
      const { message, ...script } = rewriteScript(sent, instructions);
      return { script, message };
    } catch (refusal) {
      // A message that can't be followed may be small talk.
      const answer = refusal instanceof Refusal && answered(sent, instructions);
      // Errors that are no `Refusal`, and refusals without an answer, reach the caller unchanged.
      if (!answer) throw refusal;
      return answer;
    }
  },
};

function nextOutline(script: Script, wish: string) {
  const { title, genre, description: overview = "" } = script;
  const characters = script.characters.map(({ name, role, description, tags }) => ({
    name,
    role,
    description,
    tags,
  }));
  // An episode without a description gives an empty event, so the events stay in step with the
  // episodes.
  const events = script.episodes.map(({ description = "" }) => description);
  const story = { title, genre, overview, characters, events };
  return outlineOf(readNextWish(wish, story), wish + events.join(""));
}

function answered(sent: unknown, said: string) {
  const script = readScript(sent);
  const message = answerTalk(said, script);
  if (!message) return undefined;
  const { title, description: overview, genre, characters } = script;
  return { script: { title, overview, genre, characters, episodes: [] }, message };
}

function refuseFailing(text: string): void {
  if (text.includes(FAILING)) throw new Refusal(502, "剧本生成失败，请换个说法再试");
}
