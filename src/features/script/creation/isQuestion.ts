import type { ScriptModel } from "../../../api/scripts/ScriptModel";

/** "写完了吗", "第2集写好了", "写一集要多久" */
const IS_DONE = /[了过](?:吗|么|没有?)$|[写改做][完好]了$|多(?:久|长时间)$/;
const ASKS_LEAVE = /[把帮]|给我|可以|能/;

const ASKS =
  /[吗么]$|没有?$|(?<![这那前后好])几[集个场幕句]|多少|多[久长大]|(?<!没)(?:什么|啥)|谁|哪|咋|干嘛|怎么(?!样$)|怎样|如何(?!$)|为何|(.)不\1|有没有/;
/** "重写第2集会不会丢图片", "重写会丢图片吗" */
const WONDERS = /会不会|(?<![机误约晚宴聚])会(?!.*(?:可以|行|好)[吗么]$).*[吗么]$/;
/** "讲什么都行" */
const LEAVES_OPEN = /(?:什么|啥|谁|哪|怎么)[^都也]{0,4}[都也]/;

/** A question with one of these is a polite order, or tells of something new. */
const WISHES = new RegExp(
  [
    "[把让帮请]|给我|希望|想要|应该|吧$",
    // "好吗", "行不行"
    "(?:好|行|可以)(?:吗|么|不)",
    // "能短一点吗", but not "重点是什么" and "有哪些角色"
    "更(?!喜欢|爱)|太|[多再](?:给|写|加|来)|加几|[多少][几一]|一[点些]|(?<![几有重特优缺])点|(?<![哪这那有])些",
    // "能不能有点感情戏"
    "能不能|可不可以|(?<!第)一[个位只名场部段]|^[讲演](?![的了到什])",
    // "能改成喜剧吗", but not "改完了吗" and "怎么写的"
    "(?<!没|未|在|该|还没有|怎么|怎样|如何)(?:[写改加删换补减去]|生成|细化)(?![了完好过得的]|什么|多[久少长]|到[第哪]|几集|谁|哪)",
  ].join("|"),
);

/** Whether a clause only wants to know something about the script. */
export function isQuestion(clause: string, { episodes }: ScriptModel): boolean {
  // Before there is a script, "谁偷了月亮" is an idea for one.
  if (episodes.length === 0) return /^[你您]/.test(clause) && ASKS.test(clause);
  if (WONDERS.test(clause) || (IS_DONE.test(clause) && !ASKS_LEAVE.test(clause))) return true;
  return ASKS.test(clause) && !LEAVES_OPEN.test(clause) && !WISHES.test(clause);
}
