import type { AppScript } from "../changes/AppScript";
import { literal } from "../story/patternOf";

const SOMEBODY = "[他她]们?|[男女]主角?|主角|反派|配角|大家|旁白";
const SPEAKS = "(?<![不别没少多听小据])(?:说|问|喊|回答)(?:道|了|一?[句声])*";
/** "说出真相", "说点好听的", "问路": what somebody does, and not their words. */
const REPORTED =
  "[得出明服谎话法的了清完起路说]|问?题|一?[点些段下个]|什么|实话|真[相话]|秘密|[^，]*(?:[改换删]|[那这]句)";
const GREETING =
  "(?:谢谢|多谢|对不起|抱歉|再见|晚安|早安|没关系|不客气|辛苦|救命|加油)[你您们了啦]*";
/** "让林夏说谢谢好吗" */
const COURTESY = "(?:(?:可以|好|行)?吗|吧)";
const QUESTION = "可以|什么|谁|哪|怎么|多少|吗|(?<verb>.)[不没]\\k<verb>";
/** Bounded, since somebody may write thousands of characters without a comma. */
const WORDS = "[^，。；！？,;!?“”\\n]{0,40}";
/** Only who has somebody speak can mean these as their words: "林夏说你好有点怪" tells what is wrong. */
const ORDERED = `(?<=(?:让|安排)${WORDS})`;
const SPEECH = [
  GREETING,
  `(?<=问${WORDS})(?:${WORDS}[我你您咱]${WORDS}|(?:可以|好|行)吗)`,
  `(?<=问${WORDS})${ORDERED}${WORDS}(?:${QUESTION})${WORDS}`,
  `${ORDERED}(?:别(?!人)${WORDS}|${WORDS}[我你您咱]${WORDS}|${WORDS}[^，。；！？,;!?“”\\n][吗吧呢])`,
].join("|");

/** "，然后把标题改成《海》", but not "，再也没有打开过" */
const NEXT_ORDER =
  "，(?:再|然后|另外|顺便|同时|还有|也)*(?:[把将给][^，。]{0,12}(?:[改换删加]|去掉|重写)|[加删]一?[句段场个]|[改换]成|标题|片名|第.{1,3}集)";
const THANKS = "[，。！？\\s]*(?:谢谢|多谢|辛苦|[可行好]以?吗)";
/** "加一句旁白：多年以后，花店还开着。", "简介改成：一对父女，一桩旧案": all of it, up to the next order. */
const DICTATED = new RegExp(
  "((?:旁白|字幕|画外音|独白|台词|对白|话|加一?[句段]|简介|梗概|概要)[^，。；“”《》：:\\n]{0,8}(?:，[^，：:]{0,5})?(?:[：:]|(?<=，就)[说写])|(?:旁白|字幕|独白) |(?:简介|梗概)[改换][成为](?!.{0,3}句话))\\s*" +
    `((?:(?!${NEXT_ORDER}|${THANKS})[^“”《》：:\\n])+)`,
  "g",
);

/** "加一段旁白，那是停电后的第三年", "让林夏对唐豆说，我们回家", but not "加一段旁白，介绍一下背景" */
const AFTER_COMMA = new RegExp(
  "((?:[加来添写]上?一?[句段个][^，。“”]{0,8}(?:旁白|字幕|独白|心里话|台词)|[对跟向让][^，。“”]{1,6}说))，" +
    `(?!${NEXT_ORDER.slice(1)}|就?[说写讲]|介绍|交代|说明|[^，。]*[点些的](?:$|，))([^，。“”\\n][^。“”\\n]*)(?=[。\\n]|$)`,
);

/** "孩子问阿福，你会死吗", but not "请问，你能改标题吗" */
const ASKED =
  /((?<![请想])问(?![一题你您下])[^，。；：“”\n]{0,6}(?=，[^，。；！？“”\n]{2,40}[吗呢么？?])|对[^，。；：“”\n]{1,6}说)，([^，。；！？“”\n]{0,20}[你您我咱][^，。；！？“”\n]{0,20}[吗呢么？?]?)/g;

/** "让林夏对唐豆说谢谢": puts between quotes what isn't said to the writer, so that nobody takes it for that. */
export function quoteSpeech(text: string, { characters }: AppScript): string {
  const names = characters.flatMap(({ name }) => (name ? literal(name) : []));
  const who = [...names, SOMEBODY].join("|");
  const speech = new RegExp(
    `((?:${who})${WORDS}?${SPEAKS}(?:${who})?)(?:(?:[：:]\\s*|[ \u3000]+)(${WORDS})|(?!${who}|${REPORTED})(${SPEECH}))(?=${COURTESY}?(?:[，。；！？,;!?\\n]|$))`,
    "g",
  );
  return text
    .replace(DICTATED, "$1“$2”")
    .replace(AFTER_COMMA, "$1“$2”")
    .replace(ASKED, "$1“$2”")
    .replace(
      speech,
      (_, before: string, quoted?: string, said?: string) => `${before}“${quoted ?? said}”`,
    );
}
