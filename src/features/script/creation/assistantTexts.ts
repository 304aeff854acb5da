/*
 * Holds the words that the script assistant says by itself: welcomes, requests, results, and
 * explanations of failures. Messages for the chat are built through `message`, while other
 * functions return plain text. For failures, `failureText` picks the wording by kind and status,
 * and the functions of type `FailureText` adapt it to what was being done.
 */
import { ApiError, errorText, isChinese, messageOf, NetworkError } from "../../../api/ApiError";
import { ChatMessageModel, type MessageType } from "../../../api/scripts/ChatMessageModel";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { now } from "../../../kernel/clock";
import { hasScenes } from "./scriptProgress";

export type ScriptCreationMode = "overview" | "detail" | "edit";

export type Arrival = "handedOver" | "found";

export const MODES: readonly {
  mode: ScriptCreationMode;
  label: string;
  hint: string;
  notice: string;
}[] = [
  {
    mode: "overview",
    label: "总剧本",
    hint: "描述你的剧本创意...",
    notice: "已切换到总剧本创作模式。我将帮你创建包含完整大纲、故事梗概和角色信息的剧本。",
  },
  {
    mode: "detail",
    label: "细化剧本",
    hint: "选择要细化的分集...",
    notice: "已切换到细化剧本模式。我将帮你对具体某集进行详细的场景和对话创作。",
  },
  {
    mode: "edit",
    label: "修改剧本",
    hint: "描述你想要修改的内容...",
    notice: "已切换到修改剧本模式。我将帮你对现有剧本内容进行修改和完善。",
  },
];

/**
 * `openingOf` recognises a stored welcome by this exact text. If the wording changes, chats that
 * were stored with the former one get a second welcome on top.
 */
const WELCOME =
  "你好！我是您的剧本创作助手\n\n我可以帮助您：\n• 创建剧本大纲\n• 细化剧本内容\n• 修改和完善剧本\n\n请告诉我您想要创作什么类型的剧本，或者描述一下您的故事构思吧！";

/**
 * Makes a new id and takes the current time with each call, so two calls with the same text give
 * two different messages.
 */
export const message = (
  messageType: MessageType,
  content: string,
  metadata?: ChatMessageModel["metadata"],
): ChatMessageModel =>
  new ChatMessageModel({
    id: crypto.randomUUID(),
    content,
    isUser: messageType === "user",
    timestamp: new Date(now()),
    messageType,
    metadata,
  });

/**
 * Titles that stand for "no title yet", so that they aren't shown as if they were a name.
 */
const NO_TITLES = new Set(["", "无标题剧本", "未命名剧本", "Untitled Script"]);

/** The messages that a page shows above the stored chat, such as a welcome or the script's title. */
export function openingOf(
  { title, dialogHistory }: ScriptModel,
  arrival: Arrival,
): ChatMessageModel[] {
  const welcome = message("assistant", WELCOME);
  const [first] = dialogHistory;
  // A stored chat gets a welcome unless it already begins with one. It takes the time of the first
  // message, as the current time would be later than the chat below it.
  if (first)
    return first.content === WELCOME ? [] : [welcome.copyWith({ timestamp: first.timestamp })];
  // Without a chat, the title decides: an untitled script that was handed over opens with nothing,
  // and one that was found with the welcome alone.
  if (NO_TITLES.has(title)) return arrival === "handedOver" ? [] : [welcome];
  return arrival === "handedOver"
    ? [message("system", `已加载剧本：《${title}》`)]
    : [welcome, message("assistant", `已加载项目剧本：《${title}》`)];
}

export const completionMessage = ({ id, title }: ScriptModel): ChatMessageModel =>
  message("completion", "我已为您完成剧本创作", {
    scriptId: id,
    scriptTitle: title || "未命名剧本",
    showPreviewCard: true,
  });

export const outlineText = ({ title, characters, episodes }: ScriptModel): string =>
  [
    ...(NO_TITLES.has(title) ? [] : ["剧本大纲生成成功\n", `《${title}》\n`]),
    "内容概览：",
    `  • 角色数量：${characters.length} 个`,
    `  • 分集数量：${episodes.length} 集`,
    "\n详细内容请在“剧本”中查看",
  ].join("\n");

export const NOTHING_CHANGED = "剧本没有变化。可以说得具体些，比如：把第三集的结尾改得更悲伤";

export const changeText = (changes: readonly string[]): string =>
  [
    "剧本修改成功\n",
    "修改概览：",
    ...changes.map((change) => `  • ${change}`),
    "\n详细内容请在“剧本”中查看",
  ].join("\n");

export const NOTHING_MISSING = "所有剧集都已有场景，无需批量生成";

/** The app's own answers, for which no AI is asked. */
export const ANSWERS = {
  detail: "请先创建剧本大纲，然后再进行细化创作。",
  edit: "请先创建剧本后再进行修改。",

  courtesy: ({ episodes }: ScriptModel): string =>
    episodes.length > 0
      ? "好的，剧本保持现在这样。还想写什么、改什么，直接告诉我。"
      : "你好！说说您的故事，我来写大纲、分集和场景。",

  progress({ title, episodes }: ScriptModel): string {
    const missing = episodes.filter((episode) => !hasScenes(episode));
    const numbers = missing.map(({ episodeNumber }) => episodeNumber).join("、");
    // The order counts: a script without episodes has 0 missing of 0 and ends in the first case.
    // If only the second of three episodes lacks scenes, the text is "第 2 集还没有场景".
    const state =
      missing.length === episodes.length
        ? "都还没有场景"
        : missing.length > 0
          ? `第 ${numbers} 集还没有场景`
          : "每一集都有场景了";
    return `《${title}》一共 ${episodes.length} 集，${state}。`;
  },

  written(episodes: readonly EpisodeModel[], sought: number | undefined): string {
    if (sought === undefined)
      return "每一集都已有场景。可以说“再写一集”，或者想重写哪一集，比如：重写第2集";
    const numbers = episodes.map(({ episodeNumber }) => episodeNumber);
    // Needs at least one episode, since `Math.min` of nothing is Infinity. With episodes 1 to 3
    // and 7 sought, it says that there are 1 to 3.
    return `未找到第 ${sought} 集，目前有第 ${Math.min(...numbers)} 到 ${Math.max(...numbers)} 集`;
  },
};

export const WRITING = "正在生成中";

/** `replaced` counts what the new scenes have replaced, such as "3 个场景". */
export const writtenText = ({ episodeNumber }: EpisodeModel, replaced: string): string =>
  `剧本第 ${episodeNumber} 集详细内容生成完成！` +
  (replaced && `替换了原来的 ${replaced}，助手下次修改之前，点“撤销”可以找回`);

/** The message that appears in the chat after a tap on 开始生成场景. */
export const episodeRequestText = ({ episodeNumber, title, description }: EpisodeModel): string =>
  [
    `生成第${episodeNumber}集的详细剧本。`,
    "",
    `剧集标题：${title}`,
    `剧集描述：${description || "无描述"}`,
    "",
    `请为第${episodeNumber}集生成详细的场景和对话内容。`,
  ].join("\n");

export const batchRequestText = (episodes: readonly EpisodeModel[]): string =>
  [
    `请为以下 ${episodes.length} 个剧集批量生成详细场景：`,
    ...episodes.map(({ episodeNumber, title }) => `第${episodeNumber}集 - ${title}`),
    "",
    "要求：",
    "1. 为每个剧集生成3-5个场景",
    "2. 包含场景位置、时间、描述和对话内容",
  ].join("\n");

const STATUS_TEXTS: Readonly<Record<number, string>> = {
  401: "认证失败，请检查登录状态",
  403: "权限不足，请联系管理员",
  429: "请求过于频繁，请稍后再试",
  500: "服务器内部错误，请稍后再试",
};

/**
 * Gives 0 for failures without a status, for which `STATUS_TEXTS` has no entry.
 */
const statusOf = (failure: unknown) => (failure instanceof ApiError ? (failure.status ?? 0) : 0);

/**
 * A lost connection goes first, whatever `problem` says. Then a Chinese explanation from the
 * server for 403 or 429 wins over the fixed text: such a 429 gives "生成失败：" and the server's words,
 * any other 429 "请求过于频繁，请稍后再试". A status without a fixed text, such as 404, also gets `problem`
 * and the message.
 */
export function failureText(failure: unknown, problem = "生成失败"): string {
  if (failure instanceof NetworkError) return "网络连接失败，请检查网络设置";
  const text = isExplained(failure) ? undefined : STATUS_TEXTS[statusOf(failure)];
  return text ?? `${problem}：${messageOf(failure)}`;
}

/** Whether the server says what the person may not do, or how long they must wait. */
const isExplained = (failure: unknown): boolean =>
  failure instanceof ApiError &&
  (failure.status === 403 || failure.status === 429) &&
  isChinese(errorText(failure.reply));

/** A retry wouldn't help. */
export const isDeclined = (failure: unknown): boolean => statusOf(failure) === 422;

export type FailureText = (failure: unknown) => string;

/**
 * A refusal with 422 is shown in its own words, without a prefix. `problem` is used if there is no
 * status of 400 or more; with one, the default "生成失败" stands.
 */
export const requestFailure =
  (problem: string): FailureText =>
  (failure) => {
    if (isDeclined(failure)) return messageOf(failure);
    return statusOf(failure) >= 400 ? failureText(failure) : failureText(failure, problem);
  };

/**
 * Says first that the scenes are there, so that the failure of the further wish doesn't look like
 * the loss of both.
 */
export const wishFailure: FailureText = (failure) =>
  `场景已经写好，但后面的要求没有做到：${messageOf(failure)}`;

export const episodeFailure =
  ({ episodeNumber }: EpisodeModel): FailureText =>
  (failure) => {
    const problem = `第 ${episodeNumber} 集生成失败`;
    const text = failureText(failure, problem);
    // `failureText` leaves `problem` out for fixed texts, so it is added here, but not twice. A
    // 500 in episode 2 gives "第 2 集生成失败：服务器内部错误，请稍后再试".
    return text.startsWith(problem) ? text : `${problem}：${text}`;
  };
