import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import type { ChatMessageModel } from "../../../../api/scripts/ChatMessageModel";
import { SpokenNews } from "../../../../ui/SpokenNews";
import type { ScriptAssistant } from "../ScriptAssistant";

/** Reads an answer out once it is complete, since it may consist of several messages. */
export const SpokenAnswer = observer(({ assistant }: { assistant: ScriptAssistant }) => {
  const { isWriting, work } = assistant;
  const { messages } = work;
  const lastId = useRef(messages.at(-1)?.id);
  const [answer, setAnswer] = useState<readonly ChatMessageModel[]>([]);

  useEffect(() => {
    if (isWriting) return;
    const before = messages.findLastIndex(({ id, isUser }) => isUser || id === lastId.current);
    lastId.current = messages.at(-1)?.id;
    // A toast has told the errors already.
    const added = messages.slice(before + 1).filter(({ messageType }) => messageType !== "error");
    if (added.length > 0) setAnswer(added);
  }, [isWriting, messages]);

  return (
    <SpokenNews>
      <span key={answer.at(-1)?.id}>{answer.map(({ content }) => content).join("\n")}</span>
    </SpokenNews>
  );
});
