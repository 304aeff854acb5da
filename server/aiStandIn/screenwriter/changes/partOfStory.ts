/** Nobody who names a part of a story means these very words, unless they are quoted. */
export const PART_OF_STORY =
  /(?:结局|结尾|最[后终]|开头|中间|[前后]面|剧情|情节|故事|剧本?|台词|对白|对话|旁白|全部|第?一句|性格|节奏|[风格基调语气]{2}|感觉|气氛|关系|感情线?|类型|题材|简介|名字|标题|片名|剧名|题目|背景|时代|年代|(?:地[点方]|时间)都?|[他她们]|^把|^重新?)$/;
