/*
 * Reads what a user says about an existing outline and decides between a new story, the same story
 * retold, and a refusal with status 422. readNextWish tests for the clearest signals first, and
 * each later test relies on the earlier ones having failed. A new story is returned as readWish
 * found it, while retold carries over the title, the cast and the author's own events.
 */
import { Refusal } from "../../../Refusal";
import { requestsNothing } from "../requests/requestsNothing";
import { SAID_OF_TEXT } from "../saidOfText";
import { readTalk } from "../talk/smallTalk";
import { type Character, newcomersIn } from "./castFor";
import { NUMBER, readNumber } from "../../../readNumber";
import { patternOf } from "./patternOf";
import { plotsFor } from "./plotFor";
import { HEROES } from "./premise";
import { countsIn, genreIn, MOST_EPISODES, readWish, taleFor, type Wish } from "./readWish";
import { type Plot, taleOf } from "./tales";
import { ideaOf } from "./teller";
import { ownEventsIn } from "./writeScenes";

export interface Story {
  readonly title: string;
  readonly genre: string;
  readonly overview: string;
  readonly characters: readonly Character[];
  /**
   * One summary per episode, so the length is also the present number of episodes.
   */
  readonly events: readonly string[];
}

/** Matches "换个故事" in "换个故事，讲一个……". */
const OTHER_STORY =
  /(?:换|另)[^，。]{0,3}一?[个部](?:[^，。]{1,8}的(?:[^，。的大]{1,3})?(?=故事)|新的?|别的|其他的?)?(?:故事|剧本|主题)|新故事/;
/** Matches "重写大纲吧：" in "重写大纲吧：一个女孩开了面馆". */
const NEW_STORY = /^.*?(?:大纲|重写|重来)[^，。：:]{0,3}[：:]\s*(?=.{8})/s;
/** Matches "不对啊。" in "不对啊。换个故事，讲……", and "我想" in "我想讲……". */
const BEFORE_STORY =
  /^[^讲]*?(?=(?:[换另][^，。]{0,3}|重新?[写编来想])一?个[^，。]{0,2}故事，讲)|^我?[想要]+(?=讲[^得])/s;
/**
 * "讲清楚一点" asks for a manner of telling and names no subject, so 讲 before a few characters and 点 or
 * 些 does not count.
 */
const SUBJECT = /关于|(?:^|[，。个部])讲(?![了得讲]|一下|[^，]{1,4}[点些])/;
/** Matches "太复杂了，两个人就够". */
const COMPLAINT = /^(?:太|不够|有点)[^，]{1,4}(?:，|$)/;
/** Matches "写一个理发师给全镇人剪头发的故事", but not "写一个更好看的故事". */
const WHOLE_STORY = /(?:写|编|来)一?[个部篇][^。！？]{6,}的[^的，]{0,4}(?:故事|短剧)/;
const SOME_STORY = /一?[个部篇][^，。！？]*(?:故事|短剧)/;
/** Matches "还是用原来的故事吧", but not "一个讲故事的老人". */
const PRESENT_STORY = /(?:原来|之前|刚才|现在|这个)的?(?:故事|版本|剧本)/;
/** Matches "大纲没问题" and "只有两个演员". */
const OF_OUTLINE =
  /大纲|提纲|预算|场地|[暗支副主]线|正文|没问题|不变|^(?:只[有要]|不要|不能|别(?!墅|人)|演员|同样|一样|前.{1,2}集)/;
/**
 * For replace only: with the g flag, test would remember its position between calls.
 */
const ONCE_MORE = /(?:重新|再|另外?)(?=[写来做生编想])/g;
/**
 * Cut from the request, because 人物 or 角色 would otherwise match PART and lead to a refusal.
 */
const SAME_CAST =
  /保留(?:人物|角色)|(?:人物|角色)(?:都|全)?(?:不[变动换]|别[变动换改]|保留|留[着下]|照旧)/;
/**
 * A counted person or a known job. The lookahead leaves out counted ideas, as in "给我三个点子".
 */
const SOMEBODY = new RegExp(
  `[两二三几][个位名只对群](?!点子|想法|方案|版本|结局|选择|大纲|故事|建议)|${HEROES.source}`,
);
/**
 * In characters, for a text that mentions nobody SOMEBODY can find.
 */
const SHORTEST_STORY = 8;
/** Matches "重写大纲，结局圆满一点", but not "结局改得圆满一点". */
const ANEW = /大纲|重写|重新|再[写来]/;
/** Matches "重写大纲，把故事放在四川", and captures the place. */
const PLACED =
  /(?:故事|背景)(?:放|发生|设定|设|搬|换)[在到成]([^，。]{2,12}?)(?=吧?(?:[，。！]|$))/;
/**
 * Captures whom to add, what is said of them after the comma, and, in the form with 把, whom to put
 * in. "加上他老伴，老伴是领舞" gives "他老伴" and "老伴是领舞".
 */
const WANTED =
  /(?:(?:加|添)(?:上|一?[个位名只])|[要得]有一?[个位名只]?)([^，。]{2,10})(?=[，。]|$)(?:，([^。]+))?|把([^，。]{2,8}?)也?[放加写]进[去来]?/;
const LATER = /^(?:最后|最终|后来|结果)|其实|原来/;
const SHORTEST_FACT = 5;
/** Matches "秦墨改成女的" and "姐姐更凶一点". */
const REQUESTS =
  /这次|主角|讲|[改换删加把让]|更|太|不要|别|重新|多|少|叫|名字|[点些]$|[吗呢吧]$|角色|人物|结局|戏/;

/** Matches "重新写一个大纲", "再来一版" and "不要太狗血". */
const OTHER_VERSION =
  /重新?[写来生做编想]|再(?:[写来出想]|给我)一|换一?[个种版]|不够|不要(?=[太这那]|$)|不太?(?:满意|喜欢)|没意思|(?<!不)太(?!好|棒|感|喜)/;
/** Matches "加两集", but not "加到八集". */
const MORE = new RegExp(`(?:加|多|添|再[写来])[^，。到成至]{0,2}?(${NUMBER})集`);
const FEWER = new RegExp(`(?:少|减|删|去掉|砍)[^，。到成至]{0,2}?(${NUMBER})集`);
const LONGER = /太短|集太少|[更再]?长一?点|多[写加来]?几集/;
const SHORTER = /太长|集太多|[更再]?短一?点|少几集/;
const PART =
  /[男女]主|主角|主人公|反派|配角|角色|人物|结局|结尾|开头|台词|标题|片名|改名|第.{1,3}[集场]/;

export function readNextWish(said: string, story: Story): Wish {
  // What follows the colon must have at least eight characters to count as a new story.
  const isNew = NEW_STORY.test(said);
  // Praise has to go before the tests below: in "主角这个角色很好，写成8集吧" the word 主角 would otherwise match
  // PART.
  const request = withoutPraise(said.replace(isNew ? NEW_STORY : BEFORE_STORY, "")).replace(
    SAME_CAST,
    "",
  );
  // The phrases for another story are cut so that they cannot become part of the idea. The tale is
  // read from the uncut request, since "换个悬疑的故事" would lose its genre with them.
  const wish = {
    ...readWish(request.replace(OTHER_STORY, "").replace(ONCE_MORE, "")),
    tale: taleFor(request),
  };
  const { idea: told = "" } = wish;
  // Announcing a new story is not enough: "换个故事" alone leaves no idea and is refused.
  if (OTHER_STORY.test(request) || SUBJECT.test(request)) {
    if (told && !/^(?:[你第]|同样|一样)/.test(told)) return wish;
    throw new Refusal(422, "新故事讲什么？请说一说，比如：换个故事，讲一个外卖员捡到一封旧信");
  }
  if (isNew || isWholeStory(request, wish, story)) return wish;
  // Has to come before the check for parts. A fact such as "林夏其实一直知道真相" contains a name from the
  // cast, and a wish for the ending contains 结局, so both would be refused there.
  const more = addedIn(request, told, story);
  if (more || (wish.ending && ANEW.test(request))) return retold(request, wish, story, more ?? {});

  const isOfPart =
    PART.test(request) || story.characters.some(({ name }) => request.includes(name));
  if (isOfPart) throw new Refusal(422, "大纲没有改动。想改人物、标题或某一集，请用“修改剧本”说");
  if (isStory(told)) return wish;
  // Throws unless a genre, a number of episodes or another version is asked for, so the last line
  // retells only on a clear wish.
  refuseUnclear(request, story);
  return retold(request, wish, story, {});
}

const isSaidOfText = (told: string) =>
  told.split("，").some((clause) => SAID_OF_TEXT.test(clause) || PRESENT_STORY.test(clause));

function isWholeStory(request: string, { idea = "", names }: Wish, { characters }: Story): boolean {
  // Empty names stand for parts left to the screenwriter and say nothing about who is new.
  const isOfOthers = names.some((name) => name && !characters.some((each) => each.name === name));
  return (
    (SOME_STORY.test(request) && isOfOthers) || (WHOLE_STORY.test(request) && !isSaidOfText(idea))
  );
}

function isStory(told: string): boolean {
  // Checked clause by clause, because some of the words count only at the start, such as 不要 or 只有.
  if (told.split("，").some((clause) => OF_OUTLINE.test(clause))) return false;
  // With a person in it, even a short text is a story unless it complains, as in "太复杂了，两个人就够".
  return SOMEBODY.test(told)
    ? !COMPLAINT.test(told)
    : told.length >= SHORTEST_STORY && !isSaidOfText(told);
}

function refuseUnclear(request: string, { events }: Story): void {
  const count = countFor(request, events.length);
  const isAsked = genreIn(request) || count || OTHER_VERSION.test(request);
  if (!isAsked || requestsNothing(request))
    throw new Refusal(
      422,
      "没看出大纲要怎么写，所以没有改动。可以说：重新写一个大纲，或者：换个故事，讲……",
    );
  // A wished genre justifies a new version even with the same number of episodes, so only a bare
  // count is refused: "三集就够" for three episodes.
  if (!genreIn(request) && count === events.length)
    throw new Refusal(422, `大纲已经是 ${count} 集了`);
}

interface Addition {
  readonly newcomers?: readonly Character[];
  readonly fact?: string | undefined;
}

function retold(request: string, wish: Wish, story: Story, { newcomers = [], fact }: Addition) {
  const tale = genreIn(request) ?? taleOf(story.genre);
  const idea = ideaOf(story.overview);
  const names = story.characters.map(({ name }) => name);
  const episodeCount = countFor(request, story.events.length);
  // A plot counts as the present one if the gist of its first scene fits the joined events.
  const isTold = ({ scenes }: Plot) => patternOf(scenes[0]!.gist).test(story.events.join(""));
  // In the search below, > binds tighter than ===, so two booleans are compared.
  const plots = plotsFor(tale, idea, names);
  // The author's own sentences are kept per episode, except those that the idea already contains,
  // which would be told twice.
  return {
    tale,
    idea: [idea, fact].filter(Boolean).join("。"),
    // Looks for the present plot if the user asks for a number of episodes, and otherwise for another.
    plot: plots.find((each) => isTold(each) === episodeCount > 0) ?? plots[0],
    title: wish.title ?? story.title,
    episodeCount: episodeCount || story.events.length,
    names,
    characters: [...story.characters, ...newcomers],
    ending: wish.ending,
    events: story.events.map((event) =>
      ownEventsIn(event).filter((text) => !idea.includes(text.replace(/。$/, ""))),
    ),
  };
}

/**
 * The first find wins: newcomers, then a new place for the story, then a fact about somebody
 * known.
 */
function addedIn(request: string, told: string, story: Story): Addition | undefined {
  const newcomers = newcomersFor(request, story);
  if (newcomers) return newcomers;
  const [, place] = PLACED.exec(request) ?? [];
  const fact = place ? `故事发生在${place}` : factIn(told, story);
  return fact ? { fact } : undefined;
}

function factIn(told: string, { characters }: Story): string | undefined {
  // Each character is known by name, by the first sentence of the description, and by what follows
  // its last 的: "小镇的邮差。" gives "小镇的邮差" and "邮差".
  const known = characters.flatMap(({ name, description }) => {
    const [job = ""] = description.split("。");
    return [name, job, job.replace(/^.*的/, "")];
  });
  const isOfThem = LATER.test(told) || known.some((who) => who && told.includes(who));
  return isOfThem && told.length >= SHORTEST_FACT && !REQUESTS.test(told) ? told : undefined;
}

/** "奶奶支持女儿" for "加一个奶奶，支持女儿". */
function factOf(name: string, told: string): string {
  // The introduction goes before the pronoun: for 王芳, "她叫王芳，支持女儿" becomes "支持女儿" and then
  // "王芳支持女儿". 他们 is kept, as it means more than the newcomer.
  const fact = told.replace(/^[他她它]?(?:名字)?叫[^，]+，?/, "").replace(/^[他她它](?!们)/, "");
  return fact && !fact.startsWith(name) ? name + fact : fact;
}

/** Reads newcomers and what they do: "重写大纲，加上他老伴，老伴是领舞", "要把县太爷放进去". */
function newcomersFor(request: string, { genre, characters }: Story): Addition | undefined {
  // placed falls back on added, so both forms share the code below, and a missing added marks the
  // form with 把.
  const [, added, fact = "", placed = added] = WANTED.exec(request) ?? [];
  if (!placed) return undefined;
  const found = newcomersIn(`${placed}，${fact}`, taleOf(genre), characters);
  // Only in that form does a person whom newcomersIn does not find join under the very words of
  // the request, such as 县太爷, and only if the cast has nobody of that name.
  const isPlaced = !added && characters.every(({ name }) => name !== placed);
  const newcomers =
    found.length === 0 && isPlaced
      ? [{ name: placed, role: "角色", description: "", tags: [] }]
      : found;
  return newcomers.length > 0 ? { newcomers, fact: factOf(newcomers[0]!.name, fact) } : undefined;
}

const withoutPraise = (text: string) =>
  text
    .split(/(?<=[，。！])/)
    .filter((clause) => !/^(?:praise|wait)$/.test(readTalk(clause, true) ?? ""))
    .join("");

/** The wished number of episodes: 3 for "五集太多了，写成三集", and 0 for "重写大纲". */
function countFor(request: string, present: number): number {
  const [more, fewer] = [MORE, FEWER].map((words) => readNumber(words.exec(request)?.[1] ?? ""));
  const counts = countsIn(request);
  const factor = LONGER.test(request) ? 2 : SHORTER.test(request) ? 0.5 : 0;
  // A difference wins, then a number other than the present one, then the factor, then the present
  // number itself. "太短了，写成十集" therefore gives 10 and not the double, while a bare "太长了" turns 3
  // episodes into ceil(1.5) = 2. Removing episodes leaves at least one.
  const wished =
    more || fewer
      ? Math.max(present + more! - fewer!, 1)
      : counts.find((count) => count !== present) || Math.ceil(present * factor) || counts[0] || 0;
  return Math.min(wished, MOST_EPISODES);
}
