/*
 * Tells whether words ask for a mood and nothing more: it deletes the mood's words and a list of
 * fillers, and accepts the mood only if nothing is left.
 */
import { type Mood, moodIn, occasionIn } from "../story/tales";

const AROUND_MOOD =
  "想要|少了|缺少?了?|[那这]种|度|高|密|足|强|浓|黑色|语气|语调|调子|味道|色彩|整体|整个|整部|全剧|剧情|剧本|剧|故事|气氛|氛围|感觉|风格|基调|结尾|结局|最后|开头|开场|内容|元素|情节|桥段|场景|场面|戏|线|" +
  "把|给|让|安排|在|留|改|写|换|变|弄|成|为|得|的|再|更|稍微|加入|增加|添加|加|来|多|有|要|都|也|里|一?点儿?|一?些|一?[场段个条]|不够|[一二两]次|前面|后面|大|小|能|人|心|感|应该|非常|特别|最好|，";

export const ALIKE: Readonly<Record<string, string>> = {
  搞笑: "出糗",
  甜蜜: "告白",
  紧张: "打斗",
  温暖: "庆祝",
  悲伤: "离开",
  争吵: "吵架",
};

/** Finds "悲伤" in "结尾更悲伤", but not in "林夏更悲伤". */
export function moodAlone(words: string): Mood | undefined {
  if (words.includes("节奏")) return undefined;
  const [occasion, mood] = [occasionIn(words), moodIn(words)];
  // "要甜，最好有个吻" names a mood, and an event of the same kind.
  const isBoth = occasion && mood && ALIKE[mood.name] === occasion.name;
  return [occasion, mood].find((each) => {
    // If occasion and mood belong together, the mood's words are deleted too, so the occasion can
    // win although both were named.
    const known = [each, isBoth && mood].flatMap((one) =>
      one ? [one.name, one.words.source] : [],
    );
    return each && !words.replace(new RegExp([...known, AROUND_MOOD].join("|"), "g"), "");
  });
}
