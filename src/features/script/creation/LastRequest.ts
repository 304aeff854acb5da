import { makeAutoObservable, observableRef, runInAction } from "mobx";
import type { ChatMessageModel } from "../../../api/scripts/ChatMessageModel";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import { inOneTab } from "../../../platform/inOneTab";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { GStorage } from "../../../storage/GStorage";
import { ownedKey } from "../../../storage/owned";
import type { AssistantTasks } from "./AssistantTasks";

/** The last request for this script that the person sent from this phone. It survives a reload. */
export class LastRequest {
  isCatchingUp = false;

  constructor(
    readonly work: ScriptWork,
    readonly tasks: AssistantTasks,
  ) {
    makeAutoObservable(this, { work: observableRef, tasks: observableRef });
  }

  /** Undefined for requests from other devices. */
  get unanswered(): ChatMessageModel | undefined {
    const { messages } = this.work;
    const isOpen = this.isCutOff || messages.at(-1)?.messageType === "error";
    const asked = messages.findLast(({ isUser }) => isUser);
    const isOwn = asked?.id === GStorage.projects.get(this.#key);
    const isWriting = this.tasks.underWay.length > 0;
    return isOpen && isOwn && !isWriting && !this.isCatchingUp ? asked : undefined;
  }

  get isCutOff(): boolean {
    const last = this.work.messages.at(-1);
    return !!(last?.isUser || last?.metadata?.isUnderWay);
  }

  /** Holds a lock, so that other tabs don't answer the request as well. */
  begin(asked: ChatMessageModel, answer: () => Promise<void>): Promise<void> {
    bestEffort(GStorage.projects.put(this.#key, asked.id));
    this.work.say(asked);
    const answering = answer();
    bestEffort(inOneTab(tabLockOf(asked), () => answering));
    return answering;
  }

  async afterOtherTabs(answer?: (asked: ChatMessageModel) => Promise<void>): Promise<void> {
    const asked = this.unanswered;
    if (!asked) return;
    this.isCatchingUp = true;
    await inOneTab(tabLockOf(asked), async () => {
      await this.work.refresh().catch(() => {});
      runInAction(() => (this.isCatchingUp = false));
      if (this.unanswered?.id === asked.id) await answer?.(asked);
    });
  }

  get #key(): string {
    return ownedKey(`asked_${this.work.script.id}`, session.currentUser?.id);
  }
}

const tabLockOf = ({ id }: ChatMessageModel) => `answer ${id}`;
