/** What people say without ordering anything. Of several in one message, the first here is answered. */
const TALKS = ["question", "wait", "thanks", "greeting", "praise"] as const;
export type Talk = (typeof TALKS)[number];

const anyOf = (...forms: readonly string[]) => new RegExp(forms.join("|"), "i");
const wholly = (...forms: readonly string[]) => new RegExp(`^(?:${forms.join("|")})$`, "i");

const VERY = "(?:[很真挺太蛮超好最]|非常|特别|十分|确实|真的|还|也|都)";
const GOOD =
  "(?:不错|好[多看听玩]?|棒|赞|绝|牛|厉害|优秀|聪明|喜欢|爱看?|有意思|精彩|完美|满意|惊艳|期待|上头|给力|懂我)";
/** Without "很", these are wishes: "写得感人", "甜". */
const TOUCHING = "(?:[甜帅美燃逗]|好[笑哭]|感人|感动|温暖|圆满|可爱|可怜|搞笑|有趣|自然)";
const LEAVE = "[你先就还是]*(?:别|不要|不用|不必)[再先]?(?:急着|随便)?";

/** Whole clauses. They mean this before there is a story, too: "等一下", but not "等一个人". */
const SMALL_TALK: readonly (readonly [Talk, RegExp])[] = [
  [
    "greeting",
    wholly(
      "[你您]们?好",
      "哈[喽啰]|嗨+|hi|hello",
      "早安?|晚安|[早晚]上好",
      "再见|拜拜|明天见",
      "你?在吗",
    ),
  ],
  ["thanks", wholly(".{0,2}(?:谢谢|感谢|多谢|辛苦|thanks?)(?:[你您]们?|老师|大家| you)?")],
  [
    "wait",
    wholly(
      `${LEAVE}(?:重?写|生成|改|动|删)?`,
      "(?:算了)?[先还是]*不[写改]|算了?|没事|取消|[别不]急",
      "停(?:一?下)?|暂停|[稍再]?等(?:一?下|等|会儿?|我.{0,2})?|先?[放留]着|(?:今天)?先到这[里儿]?",
      "我?(?:晚点|回头|明天|以后|等?会儿)再(?:说|写|改|看|聊)",
      "让?我们?[再先得还要]*(?:没?想|没?看|考虑|琢磨)(?:一?[想看下]|[好完]|一遍|琢磨|怎么[写改])*",
      "我[先得要]*去?(?:吃饭|睡觉?|忙|上班)",
    ),
  ],
  [
    "praise",
    wholly(
      `(?:${VERY}|你|我|这个?|写得)*(?:${GOOD}|(?<=[太真])${TOUCHING})`,
      "(?:好的?)+|爱了爱",
      "还?可以|还?行|ok|对|够|没(?:问题|意见|毛病)|知道|明白|收到|了解|就?这样(?:就[好行])?",
      "[嗯哦哈嘿嘻哇]+|6{2,}|泪目|绝绝子|(?:哈|我都?|真的)*(?:看?哭|笑死)我?|保持(?:原样|现状)",
    ),
  ],
];

/** "第1集别动", "不要重写第2集", but not "别改成悲剧" */
const LEAVES = anyOf(
  `${LEAVE}(?:改|动(?!手)|碰|删|换|重写)(?![成为到得])`,
  "不[改写动]$|没想好$|(?<!帮)我[再先]*(?:看看|想想)|聊聊",
);
const ADMIRES = anyOf(
  `^(?!.*不(?!错)).*(?:(?:${VERY}|写得)${GOOD}|${VERY}${TOUCHING}|不错|好看|精彩|完美)$`,
  "绝了?$|画面感|^特别是|^(?!.*[让要把别]).*(?:会|要)哭$|有点(?:帅|可爱|感动|心动|上头)|绝绝子|鸡皮疙瘩|继续保持",
  "我[^不]{0,3}(?:喜欢|爱看|期待)(?=$|[这那第])|没想到$|^期待|看哭|笑死|心疼|^比.+好多?$",
);

/** Asked of the writer, or of writing itself. Anything else may be what a story is about: "谁偷了月亮". */
const ASKS_WRITER = anyOf(
  "^[你您](?:是(?:谁|什么|真人|机器人)|叫什么|(?:会|能|可以)[写做干]?(?:什么|啥|哪些)|写.*多久)",
  "(?:几|多少)(?:集|字|分钟)(?:比较|最)?(?:合适|好)?[呢?？]*$|一集.{0,4}多长",
  "(?:怎么|如何)(?:写|开始|收费)|写点?(?:什么|啥|哪)|什么(?:题材|类型)|题材.*推荐",
  "(?:剧本|大纲|分集)[^为]{0,3}什么|(?:多少钱|(?:要钱|收费|免费)吗)[?？]*$",
);
const ASKS =
  /[吗么呢?？]$|没有?$|什么|啥|谁|哪|(?<![这那前后好])几[集场个句]|多[少久长大]|咋|怎[么样]|如何|为何|(.)不\1|有没有/;
/** "重写第2集会不会丢图片", "怎么改台词" */
const WONDERS = /会不会|^(?:怎么|如何)[改写加删换]/;
/** Whoever says one of these wants something, also where it is put as a question. */
const WISHES = anyOf(
  "[把将让帮请给加删换减砍《“]|改(?![完好过了]|什么)|重[写新来做]|[多再][写来]|写成",
  "更(?!喜欢|爱)|(?<!重|优|缺|特)点(?!帅|可爱|感动|心动|上头)|(?<![哪这那有])些|要不|不如|应该|希望|想要|关于|新故事|别的",
  "[是了].*(?:怎么样|好吗)[?？]?$|(?:行|可以)吗[?？]?$|有没有可能|能不能|可不可以|(?:可以|能)写(?!什么|哪|啥)",
  `太(?!${GOOD}|${TOUCHING}|.*[吗?？])`,
  "(?<![这那第])[一两三][个位名只段](?!剧本|故事|短剧)|(?<!怎么|如何)写一?[个部篇]",
  // "讲什么都行"
  "(?:什么|啥|谁|哪|怎么).{0,4}[都也]",
);

/** Whoever writes more tells a story, or what is to become of it. */
const LONGEST_TALK = 200;

/** What a message is that orders nothing. Gives nothing for any other. */
export function readTalk(text: string, isBegun: boolean): Talk | undefined {
  if (text.length > LONGEST_TALK) return undefined;
  const talks = clausesOf(text).map(isBegun ? talkOfScript : talkBefore);
  if (talks.length === 0) return "praise";
  return talks.includes(undefined) ? undefined : TALKS.find((talk) => talks.includes(talk));
}

const clausesOf = (text: string): readonly string[] =>
  text
    .split(/[，,。！!；;…~～\n]+|(?<=[？?])|(?<=\p{Script=Han}{2}) +(?=\p{Script=Han}{2})/u)
    .map((clause) => clause.trim())
    .filter((clause) => /[\p{L}\p{N}]/u.test(clause));

const talkBefore = (clause: string): Talk | undefined =>
  ASKS_WRITER.test(clause) && !WISHES.test(clause) ? "question" : smallTalkIn(bare(clause));

function talkOfScript(clause: string): Talk | undefined {
  const words = bare(clause);
  const talk = smallTalkIn(words) ?? (LEAVES.test(words) ? "wait" : undefined);
  if (talk) return talk;
  if (WONDERS.test(clause)) return "question";
  if (WISHES.test(clause)) return undefined;
  if (ASKS.test(clause)) return "question";
  return ADMIRES.test(words) ? "praise" : undefined;
}

const smallTalkIn = (words: string) => SMALL_TALK.find(([, forms]) => forms.test(words))?.[0];

/** Particles and pictures at the end say nothing more. */
const bare = (clause: string) =>
  clause.replace(/(?<=.)[的了啦吧啊呀哟哦嘛哈滴嘞\s\p{P}\p{Extended_Pictographic}\u{fe0f}]+$/u, "");
