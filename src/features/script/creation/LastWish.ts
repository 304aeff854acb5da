import { makeAutoObservable, observableRef, runInAction } from "mobx";
import type { ChatMessageModel } from "../../../api/scripts/ChatMessageModel";
import { session } from "../../../api/Session";
import { bestEffort } from "../../../kernel/bestEffort";
import { inOneTab } from "../../../platform/inOneTab";
import type { ScriptWork } from "../../../scripts/ScriptWork";
import { GStorage } from "../../../storage/GStorage";
import { ownedKey } from "../../../storage/owned";
import type { AssistantTasks } from "./AssistantTasks";

/** What the person last asked for on this phone. It outlives a reload, and one tab alone answers it. */
export class LastWish {
  /** While it learns from other tabs what became of it. */
  isCatchingUp = false;

  constructor(
    readonly work: ScriptWork,
    readonly tasks: AssistantTasks,
  ) {
    makeAutoObservable(this, { work: observableRef, tasks: observableRef });
  }

  /**
   * The wish, if its answer failed or was cut off by a reload. Leaves out a wish from another device, where
   * the answer may be on its way.
   */
  get unanswered(): ChatMessageModel | undefined {
    const { messages } = this.work;
    const isOpen = this.isCutOff || messages.at(-1)?.messageType === "error";
    const asked = messages.findLast(({ isUser }) => isUser);
    const isOwn = asked?.id === GStorage.projects.get(this.#key);
    const isWriting = this.tasks.underWay.length > 0;
    return isOpen && isOwn && !isWriting && !this.isCatchingUp ? asked : undefined;
  }

  /** Whether somebody was still to answer when the chat ended. */
  get isCutOff(): boolean {
    const last = this.work.messages.at(-1);
    return !!(last?.isUser || last?.metadata?.isUnderWay);
  }

  /** Other tabs leave the answer to this one. */
  begin(asked: ChatMessageModel, answer: () => Promise<void>): Promise<void> {
    bestEffort(GStorage.projects.put(this.#key, asked.id));
    this.work.say(asked);
    const answering = answer();
    bestEffort(inOneTab(tabLockOf(asked), () => answering));
    return answering;
  }

  /** Another tab may be answering, or have done so by now. `answer` is for what is still open then. */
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
