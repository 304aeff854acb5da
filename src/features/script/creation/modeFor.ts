import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ScriptCreationMode } from "./assistantTexts";
import { clausesOf } from "./clausesOf";
import { asksForScenes } from "./episodeRequest";
import { EPISODES } from "./episodesInText";

/** Who says one of these may tell a new story with somebody of the present one. */
const WHOLE = /故事|大纲|短剧|[写编来]一?[部篇]/;
const TITLE = /标题|片名|剧名|^名字/;
const MOVED = /^(?:把|将)?(?:这个)?故事(?:搬到|放[在到]|发生在|改到)[^，。]+$/;
/** "都市爱情，主角叫陈小北" begins with something else: a story to come. */
const PART = /[男女]主|主角|主人公|反派|配角|角色|人物|结局|结尾|开头|台词/;

/** Once there is an outline, "开始写吧" means its scenes. */
const GOES_ON = /^(?!.*重)(?:.*正文|.*(?:开始|继续|接着|往下).*写)/;

/** What is asked for in one mode may be done in another: "写第1集" is about scenes wherever it is said. */
export function modeFor(
  text: string,
  chosen: ScriptCreationMode,
  script: ScriptModel,
): ScriptCreationMode {
  const { episodes } = script;
  if (chosen === "detail" || episodes.length === 0) return chosen;
  const isOfWhole = chosen === "overview" && !isAboutPart(text, script);
  if (isOfWhole && (WHOLE.test(text) || !GOES_ON.test(text))) return chosen;
  if (asksForScenes(text, episodes)) return "detail";
  return isOfWhole ? chosen : "edit";
}

function isAboutPart(text: string, { characters }: ScriptModel): boolean {
  if (MOVED.test(text)) return true;
  if (WHOLE.test(text)) return false;
  const [first = ""] = clausesOf(text);
  const isNamed = characters.some(({ name }) => name && text.includes(name));
  // "写一部4集的喜剧" counts them.
  const isEpisodeNamed = first.match(EPISODES)?.some((name) => name.startsWith("第"));
  return isNamed || TITLE.test(text) || PART.test(first) || isEpisodeNamed === true;
}
