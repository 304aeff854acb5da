/*
 * Carries out a list of requests one after another and collects the refusals instead of stopping
 * at the first. Each request gets the place of the one before it if it seems to continue it, is
 * read into an instruction and offered to the forms of `CHANGES`. If none fits, it is tried again
 * without its reasons and finally refused with advice. `refusalOf` and `leftToDo` turn the
 * collected problems into messages, for a run without changes and for what remains undone.
 */
import { Refusal } from "../../../Refusal";
import { requestsIn } from "../requests/requestsIn";
import { requestsNothing } from "../requests/requestsNothing";
import { adviceFor, limitFor } from "./adviceFor";
import { type AppScript, isSame, unwritten } from "./AppScript";
import { CHANGES } from "./changes";
import { Declined } from "./Declined";
import { type Instruction, readInstruction } from "./Instruction";
import { leaksRequest } from "./leaksRequest";

/** In "第2集第1场改到医院，时间改成晚上", both requests are about the same scene. */
const OF_SCENE = /^(?:把|将)?(?:时间|地点)/;
/** In "第2集标题改成《海》，结尾更甜一点", both requests are about the same episode. */
const OF_EPISODE =
  /^(?!.*(?:标题|[片剧]名|题目|名字|改?叫|角色|人物|类型|题材|整|全|剧|所有|每|[加有添]一?[个位名只]))(?:然后|再|顺便|并且?|最后|还有|另外|同时)*(?:把?(?:结尾|开头)|(?!.*[改换变][成为名到])(?:[让加来写删]|[^，]+[点些]$))/;
const THIS_SCENE = /^这(?:一?[段场]戏?|里)/;
const NAMES_PLACE = /第.{1,3}[集话场]|最后一[集场]|结局/;
const LEADS_OVER = /^(?:然后|再|顺便|并且?|还有|另外|同时)+/;
const OF_LINES = /^[^“]*(?:台词|对[白话]|旁白|独白)/;
/** Matches "我觉得更亲切" after "把豆豆改成豆子". */
const REASON =
  /^(?!.*[把将让给加删换改])(?:[我你您这]|因为|是不是|会不会|不然|感觉|觉得|反正|毕竟|省得|免得|好像|别[跟像]|太|真|.{0,3}死|(?:好|方便)[拍接留]|[他她它](?!们)|(?:但是?|不过)(?:别|不要)|(?:别|不要)(?:影响|跑|太|那么|改变))/;

const LONGEST_QUOTE = 40;
/** A request takes a while in a long script. */
const MOST_REQUESTS = 10;
/** Trying out an example takes a while in a long script. */
const MOST_EXAMPLES = 5;

interface Problem {
  readonly said: string;
  readonly refusal: Refusal;
}

export function followAll(script: AppScript, requests: readonly string[]) {
  if (requests.length > MOST_REQUESTS)
    throw new Refusal(422, `一次最多改 ${MOST_REQUESTS} 处，请分几次说`);
  const problems: Problem[] = [];
  let result = script;
  let place = "";
  for (const request of requests) {
    // The text with its place is also what the messages quote.
    const said = placed(request, place);
    try {
      // Reading from `result` lets a request refer to what an earlier one changed. A refusal
      // leaves `result` as it was, and the place is passed on even if the change itself is
      // refused.
      const instruction = readRequest(result, said, place);
      place = instruction.place;
      result =
        follow(instruction, said) ??
        withoutReason(result, said) ??
        misunderstood(instruction, said);
    } catch (problem) {
      // Errors other than refusals end the whole run.
      if (!(problem instanceof Refusal)) throw problem;
      problems.push({ said, refusal: new Refusal(422, withExample(problem, script)) });
    }
  }
  return { result, problems };
}

function readRequest(script: AppScript, said: string, place: string): Instruction {
  if (requestsNothing(said)) throw nothingRequested(said);
  const instruction = readInstruction(script, said);
  // After a request about one place, a request without any could mean either that place or the
  // whole script, so it is refused and not guessed.
  if (place && !instruction.place)
    throw new Refusal(422, `“${shortened(said)}”是说${place}，还是整部剧？请分开告诉我`);
  return instruction;
}

export function nothingRequested(said = ""): Refusal {
  const clause = said.split("，").find(requestsNothing) ?? said;
  const quoted = clause ? `“${shortened(clause)}”` : "这句话";
  return new Refusal(422, `${quoted}没有说要改什么，所以剧本没有改动。想改哪里，请直接说`);
}

/** The refusal to show if nothing was changed. */
export function refusalOf(problems: readonly Problem[]): Refusal | undefined {
  // Real requests come before mere remarks, which are shown only if there is nothing else. The
  // sentence is quoted when several problems make it unclear which one is meant.
  const [first] = [...problems.filter(isRequest), ...problems];
  return first && (problems.length > 1 ? new Refusal(422, explained(first)) : first.refusal);
}

export const leftToDo = (problems: readonly Problem[]): string | undefined =>
  problems
    .filter(isRequest)
    .map((problem) => `还没改的：${explained(problem)}`)
    .join("\n") || undefined;

const isRequest = ({ said }: Problem) => !requestsNothing(said) && !REASON.test(said);

const explained = ({ said, refusal: { message } }: Problem) =>
  message.includes(said) ? message : `“${shortened(said)}”：${message}`;

/** "时间改成晚上" becomes "第2集第1场时间改成晚上". */
function placed(said: string, place: string): string {
  if (OF_SCENE.test(said)) return place + said;
  if (place && THIS_SCENE.test(said)) return said.replace(THIS_SCENE, `${place}最后一场`);
  const goesOn = place && !NAMES_PLACE.test(said) && OF_EPISODE.test(said);
  // The episode alone is carried over: after 第2集第1场, 然后结尾更甜一点 becomes 第2集结尾更甜一点.
  return goesOn ? place.replace(/(?<=[集话]).*/, "") + said.replace(LEADS_OVER, "") : said;
}

function follow(instruction: Instruction, text: string): AppScript | undefined {
  // Without any scenes there are no lines to change, and this says so before a form can misread
  // the request.
  if (OF_LINES.test(text) && instruction.episodes.every(({ scenes }) => scenes.length === 0))
    throw unwritten(instruction.place || "剧本", instruction.episodes[0] ?? {});
  // The first form that returns a script wins, so the order within `CHANGES` matters.
  for (const form of CHANGES.flat()) {
    const result = form.follow(instruction);
    if (result) return result;
  }
  return undefined;
}

function withoutReason(script: AppScript, said: string): AppScript | undefined {
  // A comma inside quotation or title marks doesn't split, as it is followed by a closing mark
  // with no opening one in between.
  const clauses = said.split(/，(?![^“《]*[”》])/);
  const request = clauses.filter((clause) => !REASON.test(clause)).join("，");
  // The instruction is read anew because the words have changed. A rest that is empty, unchanged
  // or a question isn't tried.
  return request && request !== said && !/[呢吗？?]$/.test(request)
    ? follow(readInstruction(script, request), request)
    : undefined;
}

/**
 * It always throws, which ends the chain of `??` in `followAll`.
 */
function misunderstood(instruction: Instruction, text: string): never {
  const limit = limitFor(text);
  if (limit) throw new Refusal(422, limit);
  const [advice, ...examples] = adviceFor(instruction, text);
  throw new Declined(advice, ...examples);
}

function withExample(problem: Refusal, script: AppScript): string {
  const examples = problem instanceof Declined ? problem.examples : [];
  // An example is shown only after it has worked on the script as it was before all requests.
  const example = examples.slice(0, MOST_EXAMPLES).find((each) => works(script, each));
  return example ? `${problem.message}，比如：${example}` : problem.message;
}

function works(script: AppScript, example: string): boolean {
  // An example must count as exactly one request, change something and pass `leaksRequest`. The
  // resulting script is thrown away.
  const [said = "", ...others] = requestsIn(example, script);
  if (others.length > 0 || requestsNothing(said)) return false;
  try {
    const result = follow(readInstruction(script, said), said);
    return (
      result !== undefined && !isSame(result, script) && !leaksRequest(example, script, result)
    );
  } catch (problem) {
    if (problem instanceof Refusal) return false;
    throw problem;
  }
}

const shortened = (text: string) =>
  text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE)}…` : text;
