/*
 * Sorts the clauses of a message into requests and mere remarks, and hands the subject of a remark
 * to the request after it. One pass over the clauses carries two things along: the subject last
 * remarked on, and whether a story event is being told, in which case nothing is judged.
 * `judgedIn` gives undefined for a request but an empty string for a remark without a subject, so
 * the two must not be confused by a test for truth. A message of nothing but remarks comes back
 * whole.
 */
import { REMOVED } from "../changes/Instruction";
import { SAID_OF_TEXT } from "../saidOfText";
import { withoutCourtesy } from "./requestsNothing";

export const EPISODE = /^第.{1,3}[集话]/;
const NAMES_EPISODE = /第[^，]{1,3}[集话]|最后一集|^[前后]面?[^，]{1,2}集|^中间几集/;
/** Matches "写第1集" and "第1集和第2集". */
export const PLACE_ALONE =
  /^(?:(?:(?:倒数|[^，第集话])?第)?[^，第集话]{1,3}[集话][和跟与、]?)+(?:第.{1,3}场)?$/;

/** Matches "秦墨太" in "秦墨太坏了", and captures "秦墨". */
const COMPLAINT =
  /^((?!.*(?:[把让给加增删换改]|写(?!得)))[^，]{0,12}?)(?:实在|感觉|看着|看上去|写得|真的|会不会|是不是|好像|也|都|还)*(?:太(?![监子太阳平后空极医公师傅婆])|有点|有些|不够(?=.)|不太|过于|(?:不要|别)再?[是当做]|不大|不合|不好(?![吃喝受惹意])|(?<=[集话场])不对(?=[啊呀吧，]|$)|[差缺]了?点(?:意思|感觉|味道|什么)|不怎么|没什么|没有?新意|怪怪的?|别扭|拗口|难听)/;
/** Matches "的事情" in "第四集的事情". */
const NOT_NAMED =
  /(?:(?<=[集话])的?(?:事情?|场景|内容|剧情|情节|故事|这里|那里))?[我你您]?$|出[场现]得$/;
const PART_ALONE = /^(?:大?结局|结尾|开头|中间|对白|台词|标题)/;
const OF_LENGTH = /太[长短]了?$/;
/** Matches "第四集的结尾" in "第四集的结尾太平了". */
const SUBJECT =
  /^[^，]{2,4}?(?:这个?|的)名字|^(?:第.{1,3}[集话])?的?(?:第.{1,3}场|最后一场)?的?(?:这个?)?(?:大?结局|结尾|开头|标题|片名|剧名|类型|题材|简介|旁白|对白|台词)?/;
const PLACE_IN =
  /^(?:第.{1,3}[集话]|[前后].{1,2}集|最后[一两三]集|中间几集)?(?:第.{1,3}场|大?结局|结尾|开头|[^，]{2,12}[那这]一?[场段]戏?)?/;
const BEGINS_REQUEST = /^(?:第.{1,3}[集话]|[把将让给加删去来再多砍]|安排|重新?写)/;
/** Matches "叫福安" and "把林夏的介绍改成邮递员". */
const INTRODUCED = /^(?:名字)?叫[^，]{2,4}$|(?:介绍|简介|描述|小传)[改换][成为]/;
const PRONOUN = /^([把将让给]?)[他她它](?![们俩])/;

/**
 * The lookarounds spare words that merely contain such a letter, so "写得", "没写" and "特别" are not
 * requests.
 */
const REQUESTS = new RegExp(
  [
    "[把将让删换减砍留取]|给|加(?![油班入])|改(?!主意|天|[完好过])|重[写新来做]|(?<![没未])写(?![得的了过完好错])",
    "(?<![没需重必主])要(?![么命是求])|(?<![特分告离个差])别(?![的人墅扭])|多(?:[给来写]|一?点)|[再更]|希望|想(?=[看让])|应该|来[一两几]?[场段个点句]",
    "(?:标题|名字?)就?叫(?!什么)|去掉|拿掉|精简|压缩|润色|除|不[用必]|保留|仅|只(?!有[一两几])",
    "(?<![有差]一?)点儿?$|一些$|就[行好够]了?$|[“《]",
  ].join("|"),
);

const JUDGES =
  /差一?点$|拖沓|啰嗦|平淡|单薄|混乱|没关系|无关|^(?:还|挺|都)*(?:不错|还?行|可以)的?$|不合[适理]|哪(?:[会能有]|来的)|只有[一两几]|不过瘾|会喜欢|没(?:意思|劲|[啥什])|(?<!出)看[了完不着]|[演背记念]不|(?<=^|[我你都总就还老])(?:感觉|觉得)|像/;

/** Matches "唐宁买了个面包发现不好吃" and "李姐教小白怎么拒绝". */
const HAPPENS =
  /(?<!写得?[^，]{0,30})(?:发现|看见|听见|遇[见到]|承认|告诉|答应|决定|教|拒绝|原谅|求婚|表白|[买丢吃喝捡偷藏送打]了[^，])/;
/** Matches "第3集让唐豆去医院", but not "第3集温暖一点" or "第3集加一场吵架的戏". */
const TELLING =
  /^(?:(?:第.{1,3}[集话]|最后一集)(?!.*(?:[更点些]$|[换改][成为到]|重写|删|别|不要|[写来]点|标题|名字|叫))|让|安排)[^，]{3,}$/;
const TO_WRITER =
  /^(?:[我你您俺咱]|麻烦|拜托|辛苦|谢|观众|这[样么集段个]|那样|太.+了?$|反正|毕竟|不然|特别是|主要是|一直|是不是|会不会)|没意思|喜欢|好看|无聊|过瘾|剧情|情节|写得|镜头|观众|[更点些]$/;
/** "标题太土了" and "换一个" become "标题换一个". */
export function requestsAmong(all: readonly string[]): readonly string[] {
  const requests: string[] = [];
  let subject = "";
  let isTelling = false;
  for (const [index, clause] of all.entries()) {
    // After "让唐豆去医院", the next clauses are still story, until one names an episode or speaks to
    // the writer.
    isTelling = (isTelling && !EPISODE.test(clause) && !TO_WRITER.test(clause)) || isEvent(clause);
    // What follows an introduction describes the person, and is no judgement of the script.
    const isOfPerson = INTRODUCED.test(all[index - 1] ?? "");
    const remark = isOfPerson || isTelling ? undefined : judgedIn(clause, all[index + 1]);
    if (remark === undefined)
      requests.push(subject && !NAMES_EPISODE.test(clause) ? aboutIt(subject, clause) : clause);
    // "第1集太水了，结尾太弱了，重写" first gives the subject "第1集", then "第1集结尾", and so ends as "第1集结尾重写".
    const isOfPart = remark && PART_ALONE.test(remark);
    const about = isOfPart ? (EPISODE.exec(subject)?.[0] ?? "") + remark : remark || subject;
    // A request uses the subject up. A remark that names nothing keeps the earlier one.
    subject = remark === undefined ? "" : about;
  }
  return requests.length > 0 ? requests : all;
}

/**
 * "第1集太水了" has the shape of an event too, so remarks and complaints of length are ruled out.
 */
function isEvent(clause: string): boolean {
  const request = withoutCourtesy(clause);
  return (
    TELLING.test(request) && !OF_LENGTH.test(request) && judgedIn(request, undefined) === undefined
  );
}

/** The subject of a remark, such as "秦墨" in "秦墨太坏了". */
function judgedIn(clause: string, next: string | undefined): string | undefined {
  if (PLACE_ALONE.test(clause) || isTooLong(clause, next)) return undefined;
  const [, thing] = COMPLAINT.exec(clause) ?? [];
  if (thing !== undefined) return thing.replace(NOT_NAMED, "");
  // The place is cut off first, so that just the words about it are judged.
  const [, told = ""] = /^(?:第.{1,3}[集话])?(?:大?结局|结尾|开头)?(.*?)[？?]*$/.exec(clause) ?? [];
  if (!isRemark(told)) return undefined;
  const [subject = ""] = SUBJECT.exec(clause) ?? [];
  return subject.replace(/^这个?|的$/g, "") || (NAMES_EPISODE.exec(clause)?.[0] ?? "");
}

/** Before "砍一半", "第2集太长了" is only the reason. */
function isTooLong(clause: string, next: string | undefined): boolean {
  const [place] = EPISODE.exec(clause) ?? [];
  if (!place || !OF_LENGTH.test(clause)) return false;
  const isOfOther = !next?.startsWith(place) && EPISODE.test(next ?? "");
  // With nothing after it, another episode next or one more remark, the length itself is the wish.
  // The clause then stays a request.
  return next === undefined || isOfOther || isRemark(next);
}

/** "旁白太多余了，删掉" becomes "旁白删掉". */
function aboutIt(thing: string, said: string): string {
  const request = withoutCourtesy(said);
  if (request.includes(thing)) return request;
  // "第1集的旁白太多余了，删掉" removes the narration only, and not the episode.
  if (REMOVED.exec(request)?.[1] === "") return thing + request;
  // Each piece of the pattern is optional, so this matches anything, with an empty place if the
  // subject names none.
  const [place = ""] = PLACE_IN.exec(thing) ?? [];
  // After "秦墨太坏了", "让他温柔一点" becomes "让秦墨温柔一点". A subject that ends in "得", such as "写得", is no
  // name to put there.
  if (thing !== place && !thing.endsWith("得") && PRONOUN.test(request))
    return request.replace(PRONOUN, `$1${thing}`);
  // "第1集最后一场不好，重写" rewrites that scene only, and not the episode.
  if (!BEGINS_REQUEST.test(request) || (request.startsWith("重") && thing !== place))
    return thing + request;
  // A request with its own object needs just the place: after a remark on "第1集的旁白", "加一场戏" becomes
  // "第1集加一场戏".
  return (place || (REMOVED.test(request) ? thing : "")) + request;
}

/** Whether a clause is a remark, such as "太水了" or "我妈妈看了肯定会哭". */
function isRemark(text: string): boolean {
  // Otherwise, "她选择保密" would look like a remark.
  const words = withoutCourtesy(text).replace(/^[他她](?!们)/, "");
  // Comes first, since an event such as "发现不好吃" may hold words that also judge.
  if (HAPPENS.test(words)) return false;
  return (SAID_OF_TEXT.test(words) || JUDGES.test(words)) && !REQUESTS.test(words);
}
