/*
 * Draws a cover for a script and stores its address in the work. A request first checks for an
 * outline, then settles the decision, then draws and saves. One object per work holds this state,
 * so views of the same work share it.
 */
import { makeAutoObservable } from "mobx";
import { ApiError, messageOf, NetworkError } from "../../../../api/ApiError";
import { generateProjectCover } from "../../../../api/scripts/projects";
import type { ScriptModel } from "../../../../api/scripts/ScriptModel";
import type { Decision } from "../../../../kernel/Decision";
import { OneAtATime } from "../../../../kernel/OneAtATime";
import { openScript } from "../../../../scripts/openScript";
import type { ScriptWork } from "../../../../scripts/ScriptWork";
import { inform } from "../../../../ui/confirm";
import { CustomSnackBar } from "../../../../ui/CustomSnackBar";
import { decide, decideByTap } from "../../../../ui/decide";

/**
 * Genres without an entry, such as 犯罪, become "drama" in the prompt.
 */
const STYLES: Readonly<Record<string, string>> = {
  爱情: "romantic",
  悬疑: "thriller",
  科幻: "sci-fi",
  动作: "action",
  喜剧: "comedy",
  恐怖: "horror",
  历史: "historical drama",
  战争: "war",
  奇幻: "fantasy",
  青春: "youth drama",
  家庭: "family drama",
};

const promptFor = ({ title, genre }: ScriptModel): string =>
  `A professional ${STYLES[genre] ?? "drama"} movie poster for "${title || "未命名剧本"}", cinematic lighting, high quality, movie poster style`;

const REPLACING = {
  title: "重新生成封面？",
  text: "现在的封面会被替换，无法找回。",
  confirmLabel: "重新生成",
};

/**
 * The reason is added for network errors and for API errors with a non-zero status; anything else
 * gets the general text.
 */
function failureText(failure: unknown): string {
  const hasReason =
    failure instanceof NetworkError || (failure instanceof ApiError && failure.status);
  return hasReason ? `封面生成失败：${messageOf(failure)}` : "封面生成失败，请重试";
}

/** A cover that is being drawn reaches the script even if the page closes. */
class ScriptCover {
  /**
   * Asking and drawing are guarded separately, so the button does not show a drawing while the
   * question is still open.
   */
  readonly #asking = new OneAtATime();
  readonly #drawing = new OneAtATime();

  constructor(readonly work: ScriptWork) {
    makeAutoObservable(this, { work: false });
  }

  get isDrawing(): boolean {
    return this.#drawing.isBusy;
  }

  /**
   * Without episodes it stops at a notice. An undefined decision ends the request before anything
   * is drawn.
   */
  async draw(): Promise<void> {
    if (this.work.script.episodes.length === 0)
      return inform("需要完成大纲", "请先在对话中生成剧本大纲，然后再生成封面。");
    const once = await this.#asking.run(() => this.#decide());
    if (once) await this.#drawing.run(() => this.#draw(once));
  }

  async #decide(): Promise<Decision | undefined> {
    // Another device may have added a cover, which must not be replaced without a question.
    await this.work.catchUp();
    return this.work.script.coverImageUrl ? decide(REPLACING) : decideByTap();
  }

  async #draw(once: Decision): Promise<void> {
    const { work } = this;
    CustomSnackBar.showCenterToast("正在生成封面...");
    // Holds the script open while drawing; the finally block releases it on every way out,
    // including the early return.
    const held = await openScript(work.script.id);
    try {
      // A failed save stops the drawing only if the work is not on the server either, since the
      // cover is requested by the script's id.
      if (!(await work.save()) && !work.isOnServer())
        return CustomSnackBar.showCenterToast(`封面生成失败：${work.problem}`);
      const { script } = work;
      const coverImageUrl = await generateProjectCover(script.id, promptFor(script), once);
      // The copy is made from the script passed to the callback, not from the one read before the
      // long request, so edits made meanwhile are kept.
      work.change((newest) => newest.copyWith({ coverImageUrl }));
      CustomSnackBar.showCenterToast("封面生成成功！");
      await work.sync();
    } catch (failure) {
      CustomSnackBar.showCenterToast(failureText(failure));
    } finally {
      held.end();
    }
  }
}

/**
 * Weak keys let a work and its cover state be collected once nothing else holds them.
 */
const covers = new WeakMap<ScriptWork, ScriptCover>();

export function coverOf(work: ScriptWork): ScriptCover {
  const known = covers.get(work);
  if (known) return known;
  const cover = new ScriptCover(work);
  covers.set(work, cover);
  return cover;
}
