/** If the clauses of a message are of several kinds, the first one here counts. */
const TALKS = [
  "question",
  "wait",
  "farewell",
  "complaint",
  "thanks",
  "greeting",
  "praise",
  "aside",
] as const;
/**
 * Derived from the list, so a new kind of talk also needs a rank among the others.
 */
export type Talk = (typeof TALKS)[number];

const GOOD =
  "(?:不错|好[多看听玩]?|棒|赞|绝|牛|厉害|优秀|聪明|喜欢|爱看?|有意思|精彩|完美|满意|惊艳|期待|上头|给力|懂我|解气|[甜帅美燃逗]|好?[笑哭]|感人|感动|温暖|圆满|可爱|可怜|搞笑|有趣|自然)";
/** "很感人" is praise, but "感人" is a wish. */
const VERY = "(?:[很真挺太蛮超最]|非常|特别|十分|有点|写得(?:[很真挺太]|(?=[好不棒精])))";

/** The parts of small talk such as "好嘞收工" and "辛苦老师了". */
const SMALL_WORDS: readonly string[] = [
  `${VERY}${GOOD}`,
  "[你您]们?好|哈[喽啰]|嗨+|hi|hello|早安|[早晚]上好|在吗",
  "谢+|(?<=谢了?|行|好[了的]?|赞)(?:兄弟|哥们儿?|老铁|姐妹)|感谢|辛苦|麻烦|拜托|费心|thanks?|you|不客气|不好意思|抱歉|对不起|打扰|(?:做不到也?)?没关系|不要紧|没事",
  "再见|拜+|晚安|收工|下班|撤|杀青|完工|搞定|定稿?|早点|休息|睡觉?|下线|吃饭|上班|忙",
  "今天|[明后]天|明儿|改天|下次|回头|晚点|以后|等?一?会儿?|到[这此][里儿]?|为止|见(?!到)",
  "(?<=[天儿头次点后].{0,3})(?:继续|接着)?[写改弄聊说看]|(?<=天)继续",
  "等(?:等|一?下|我(?!回))|稍等|暂停|停|[别不]急|[别不](?:重?写|生成|改|动|删)(?!.{2})|算(?=$|了)|取消|先?[放留空]着",
  "(?<=我.?)(?:没?想|没?看|考虑|琢磨)(?:一?[想看下]|一遍|了想|[好完]|怎么[写改]|琢磨)*",
  "好多|怎么|咋|改不了|拉倒|没(?:问题|意见|毛病|有?别)|没(?=了|$)|知道|明白|收到|了解|ok|不错|满意|喜欢|(?<![再我])爱(?:你|了|$)|么么|[棒赞绝牛]|厉害|完美",
  "哈+|嘿+|哇|笑死|(?<=[我看])哭|泪目|绝绝子|6+|妥|行|可以|凑合|差不多|够|对|嗯|非常|合适|(?:就|就?这么)[定改办写用]|要写好",
  "整部剧(?=都是)|全部|从头到尾|通读|一遍|随便|[你您]?看着办|听[你您]的|[你您]来?[定决做][定主]?|保持(?:原样|现状)?|继续保持|感觉|味[道儿]|些|人物|名字(?=好)",
  "差了?点(?:意思|感觉|味道|什么)|尴尬|无语|过头|收敛?一?点|(?:什么|啥)(?:玩意|东西|鬼)?(?=$|啊)|没(?:懂|改)",
  "一定|这[段场]|(?:这|下一)集(?=[可继也])|[这上][回次版]|(?:请|帮我)?(?:写|加|放)(?:进[去来]|上)|老师|大家|亲爱?的?|宝[子贝宝]?|朋友(?=$)|小?助手|编剧|另外|还有|反正|总之|怎么说|说[真实][的话]|讲真|话说",
  "(?:一?[件个点])?(?:事情?|问题|小?要求|小?建议)|突然|刚才?|刚刚|想[到了起]|主意|点子|后悔|反悔|改(?:了|变)?主意",
  "(?:没?[打说写搞弄记看听]|理解)[错反]字?|没[打说写]完|手[滑抖]|不[行对是]|意思",
  "让(?=我)|[我你您它咱们先就再还也都又是那这个样么太真很挺最好的了得吧啊呀哟哦噢嘛啦呢嘞着儿去有一点]|要(?=.)",
];
/**
 * One `replace` strips all the pieces at once, and a clause is small talk only if nothing remains.
 * "辛苦老师了" loses its "了" in `bare`, then "辛苦" and "老师", and `TONES` makes it thanks. Use this with
 * `replace` only: because of the "g" flag, `test` would start where the last match ended.
 */
const SMALL = new RegExp(SMALL_WORDS.join("|"), "gi");

const LEFT_TO_WRITER = /随便|看着办|听[你您]的|[你您]来?[定决做]/;

/** The first match counts. */
const TONES: readonly (readonly [Talk, RegExp])[] = [
  ["praise", LEFT_TO_WRITER],
  ["praise", /没(?:问题|意见|毛病)|满意|喜欢/],
  ["complaint", /什么|啥|差了?点|尴尬|无语|过头|收(?:敛|一?点)|没[懂改]/],
  [
    "aside",
    /(?<!不)错|反|不[行对是]|手[滑抖]|(?<!没)事|(?<!没)问题|要求|建议|想[到了起]$|主意|点子|悔|^(?:老师|编剧|那个|其实|反正|总之|另外|还有|话说|讲真|对了)$/,
  ],
  [
    "wait",
    /等|停|^算|着$|[别不](?:急|写|改|动|删|生成)|算了|取消|想(?!要)|[再先]看|考虑|琢磨|忙|吃饭|再说|晚点|以后/,
  ],
  ["farewell", /见|拜(?!托)|晚安|收工|下班|撤|休息|睡|下线|天|下次|回头|到[这此]/],
  ["thanks", /谢|辛苦|麻烦|thank/i],
  ["greeting", /^[你您]们?好|哈[喽啰]|嗨|hi|hello|早|上好|在吗/i],
];

const COMPLAINT =
  /没(?:有?[听看]?懂|明白|理解|(?:按|照)我)|(?:什么|啥)(?:玩意|东西|鬼)|^这?都?是?(?:什么|啥)[呀啊]?$|垃圾$|敷衍|离谱|差劲|跟我[^，]{1,6}(?:没关系|不一样|不符|无关|对不上)|差了?点|过头|我没(?:提|说)过?|不是我(?:想?要|说)的|无语$|^尴尬$/;
/** "写得很感人" is praise, but "写得感人" is a wish. */
const ADMIRES = new RegExp(
  `^(?!.*(?:不(?!错)|[让要把别]))(?:.*(?:[很真挺太蛮超最也还都好]|非常|特别|十分|有点|越来越)${GOOD}|.*写得(?:不错|好|棒|精彩)|.*(?:不错|好看|精彩|完美|喜欢))[了的]?$|` +
    "绝了?$|牛[逼批掰]?$|^哈{2,}|^这个?(?:好[笑玩哭]|感人|好?甜|逗)|画面感|^特别是|(?:会|要|都|看)哭|笑死|心疼|泪目|绝绝子|鸡皮疙瘩|没想到$|^期待|有点(?:帅|可爱|感动|心动|上头)|(?:这样|现在|比).+多了?$|我[^不]{0,3}(?:喜欢|爱看|期待)(?=$|[这那第])",
);

/** Matches "第1集别动" and "不要重写第2集", but not "别改成悲剧". */
const LEAVES =
  /(?:别|不要|不用|不必)[再先]?(?:急着|随便)?(?:(?:改|动(?!手)|碰|删|换|重写)(?![成为到得])|写$)|不[改写动]$|没想好$|不用[^，]{1,3}$|跳过$|留着$|^先[说看]第.{1,3}集$|(?<!帮)我[再先]*(?:看看|想想)|聊聊/;

const ASKS_WRITER = new RegExp(
  "^[你您](?:是(?:谁|什么|真人|机器人)|叫什么|(?:会|能|可以)[写做干]?(?:什么|啥|哪些)|写.*多久)|" +
    "(?:几|多少)(?:集|字|分钟)(?:比较|最)?(?:合适|好)?[呢?？]*$|一集.{0,4}多长|" +
    "(?:怎么|如何)(?:写|开始|收费)|写点?(?:什么|啥|哪)|什么(?:题材|类型)|题材.*推荐|" +
    "(?:剧本|大纲|分集)[^为]{0,3}什么|(?:多少钱|(?:要钱|收费|免费)吗)[?？]*$",
);
/**
 * "几集" asks for a number, but "这几集" and "后几集" point at episodes, so the lookbehind leaves them
 * out. The back reference finds questions such as "好不好".
 */
const ASKS =
  /[吗么呢?？]$|是[^，]+还是|没有?$|什么|啥|干嘛|谁|哪|(?<![这那前后好])几[集场个句]|多[少久长大]|咋|怎[么样]|如何|为何|(.)不\1|有没有/;
/** Matches "重写第2集会不会丢图片" and "怎么改台词". */
const WONDERS =
  /会不会|^(?:怎么|如何)[改写加删换]|^[你您]?(?:再|看看|觉得|说)*还有?(?:哪[里儿些]|什么)(?:地方)?(?:要|需要|可以|得)*(?:改|补充?|加|不好)/;
/** Matches "导出剧本" and "有没有错别字". */
const OF_APP =
  /^[^第“]{0,10}(?:导出|下载|保存|发布|上传|分享|视频|成片|片子|开始?拍(?!照|戏))|错别字|(?:前后|逻辑).{0,4}(?:矛盾|问题|不通|漏洞)(?=$|的地方|吗)/;
/**
 * A match here turns a clause into a request, so the lookaheads spare praise that starts with the
 * same word: "太长" is a wish and "太感人" is not, "更紧张" is and "更喜欢" is not.
 */
const WISHES = new RegExp(
  "[把将让帮请给加删换减砍《“]|要(?=交代|说明|解释|讲|写)|改(?![完好过了]|什么)|重[写新来做]|[多再][写来]|写成|" +
    "更(?!喜欢|爱)|(?<!重|优|缺|特|有)点(?!心动|上头)|(?<![哪这那有])些|要不(?!要)|不如|应该|希望|想要|关于|新故事|别的|" +
    "[是了].*(?:怎么样|好吗)[?？]?$|(?:行不行|好不好)[?？]*$|(?:行|可以)吗[?？]?$|有没有可能|能不能|可不可以|(?:可以|能)写(?!什么|哪|啥)|" +
    `太(?!${GOOD}|.*[吗?？])|(?<![这那第])[一两三][个位名只段](?!剧本|故事|短剧)|(?<!怎么|如何)写一?[个部篇]|` +
    // Matches "讲什么都行".
    "(?:什么|啥|谁|哪|怎么).{0,4}[都也]",
);

/**
 * A text of exactly this length is still judged.
 */
const LONGEST_TALK = 200;

export function readTalk(text: string, isBegun: boolean): Talk | undefined {
  if (text.length > LONGEST_TALK) return undefined;
  const talks = clausesOf(text).map(isBegun ? talkOfScript : talkBefore);
  // Nothing but emoji or punctuation, such as "！！", leaves no clause and counts as approval.
  if (talks.length === 0) return "praise";
  // One clause that isn't talk makes `readTalk` give up on the whole message, so a request after a
  // thank-you isn't lost. Otherwise the order of `TALKS` decides: "谢谢，再见" is a farewell.
  return talks.includes(undefined) ? undefined : TALKS.find((talk) => talks.includes(talk));
}

/**
 * Question marks stay at the end of their clause, since the patterns for questions look for them
 * there. A space splits only between two Chinese characters on either side, so "第 2 集" stays
 * whole.
 */
const clausesOf = (text: string): readonly string[] =>
  text
    .split(/[，,。！!；;…~～\n]+|(?<=[？?])|(?<=\p{Script=Han}{2}) +(?=\p{Script=Han}{2})/u)
    .map((clause) => clause.trim())
    .filter((clause) => /[\p{L}\p{N}]/u.test(clause));

function talkBefore(clause: string): Talk | undefined {
  if (ASKS_WRITER.test(clause) && !WISHES.test(clause)) return "question";
  // Before there is a script, "随便" leaves the choice of story to the writer and so is a request.
  // Once there is one, `TONES` takes the same word for praise.
  return LEFT_TO_WRITER.test(clause) ? undefined : smallTalkIn(clause);
}

/**
 * The order matters because the patterns overlap. `LEAVES` comes before `WISHES`, or "不要重写第2集"
 * would be a request to rewrite. `WISHES` comes before `ASKS`, or "能不能改短一点" would be a mere
 * question. Questions are tested on the full clause, as `bare` cuts off the question mark.
 */
function talkOfScript(clause: string): Talk | undefined {
  const words = bare(clause);
  const talk = smallTalkIn(clause) ?? (LEAVES.test(words) ? "wait" : undefined);
  if (talk) return talk;
  if (COMPLAINT.test(words)) return "complaint";
  if (WONDERS.test(clause) || OF_APP.test(clause)) return "question";
  if (WISHES.test(clause)) return undefined;
  if (ASKS.test(clause)) return "question";
  return ADMIRES.test(words) ? "praise" : undefined;
}

function smallTalkIn(clause: string): Talk | undefined {
  const words = bare(clause);
  if (words.replace(SMALL, "")) return undefined;
  // Words without a tone of their own, such as "嗯", count as approval.
  return TONES.find(([, tone]) => tone.test(words))?.[0] ?? "praise";
}

/** Whether a clause is small talk that can be left out of a request. */
export const isSmallTalk = (clause: string): boolean =>
  smallTalkIn(clause) !== undefined && !/[别不](?:写|改|动|删)|停|取消|[放留空]着/.test(clause);

/**
 * Needs a word for the speaker or listener, or a start such as "今天", and refuses clauses that name
 * a part of the script: "我先去接孩子" passes, "我不喜欢结局" doesn't.
 */
const TO_WRITER =
  /^(?!.*(?:第.{1,3}[集场]|结局|结尾|开头|台词|标题|人物|不要|不(?:太)?[喜满]|我要(?![去走睡发])|[那这]一?[段场]|[对向]))(?:.*[我你您咱俺]|今天|明天|回头)/;
/** Whether a text only chats, as "我先去接孩子" does. Call `readTalk` first, since questions pass here, too. */
export const isChat = (text: string): boolean =>
  clausesOf(text).every(
    (clause) =>
      (TO_WRITER.test(clause) &&
        !WISHES.test(clause.replace(/[给让请](?=[我你您])|再(?=[来看弄说])/g, ""))) ||
      talkOfScript(clause) !== undefined,
  );

/** Accepts "唐豆是干嘛的" and "第二集没看懂，讲了个啥". */
export const isPlainQuestion = (text: string): boolean =>
  (/^(?:怎么|如何|咋)[^，。]+$/.test(text) && !/^怎么还|吧$/.test(text)) ||
  /^(?!.*(?:“|(?<!请)问))(?:[^，。]{1,16}[，。\s]+)?[^，。]{0,16}(?:是谁|是[干做](?:嘛|什么|啥)的?|是什么人|叫什么|来着|[讲说写][了的]?个?(?:什么|啥)|什么样|都有谁|怎么写的|哪几?集(?:出现|出场)?了?)[啊呀呢]*[？?]*$/.test(
    text,
  );

/**
 * Cuts particles, punctuation and emoji from the end but leaves at least one character, so "好的！"
 * becomes "好".
 */
const bare = (clause: string) =>
  clause.replace(
    /(?<=.)[的了啦吧啊呀哟哦嘛哈滴嘞\s\p{P}\p{Extended_Pictographic}\u{fe0f}]{1,40}$/u,
    "",
  );
