/*
 * Shows what a clip will be made from and resolves to whether the person confirmed. It starts
 * nothing itself.
 */
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { pages } from "../../../kernel/PageStack";
import { QuestionDialog } from "../../../ui/QuestionDialog";
import { actionOf, pictureOf } from "../shotRules";
import styles from "./askToFilm.module.css";

export async function askToFilm(
  scene: SceneModel,
  shot: ShotModel,
  ratio: string,
): Promise<boolean> {
  const answer = await pages.openOverlay(
    <QuestionDialog title="生成提示词" cancelLabel="关闭" confirmLabel="生成视频" answer>
      <pre className={styles.description}>{describeClip(scene, shot, ratio)}</pre>
    </QuestionDialog>,
  );
  // Closing the dialog in another way may give a different value or none, so anything but true
  // counts as a no.
  return answer === true;
}

function describeClip(scene: SceneModel, shot: ShotModel, ratio: string): string {
  // Without a stored prompt, the shot's own type and duration are not shown either: a shot of 8
  // seconds is then listed with 5, and a note at the end says so.
  const { videoPrompt, shotNumber, shotType, duration } = shot;
  return [
    "🎬 视频生成提示词",
    `📍 场景：${scene.location}\n🎞️ 分镜：第 ${shotNumber} 个镜头`,
    `📝 ${videoPrompt ? "提示词" : "场景描述"}：\n${actionOf(scene, shot)}`,
    [
      "⚙️ 生成参数：",
      `• 镜头类型：${videoPrompt ? shotType : "中景镜头 (medium_shot)"}`,
      `• 时长：${videoPrompt ? duration : 5}秒`,
      `• 比例：${ratio}`,
    ].join("\n"),
    `🖼️ 参考图片：\n${pictureOf(shot)}`,
    ...(videoPrompt ? [] : ["⚠️ 注意：未找到存储的视频提示词，显示默认信息"]),
  ].join("\n\n");
}
