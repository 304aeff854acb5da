/*
 * Turns one scene of a script into a numbered shot list: an establishing shot, one shot for each
 * line of dialogue in order, and a closing shot. Three builders return partial plans, and
 * planShots adds numbers, pending states and the image prompt. The subject of a plan only feeds
 * that prompt and is taken out before the shot is returned.
 */
import type { Dialogue, Scene, Shot } from "../../../scripts/Project";
import { taleOf } from "./tales";

const NARRATOR = "旁白";
const SPEAKING_SHOTS = ["中景", "近景", "特写"];
const CHARACTERS_PER_SECOND = 5;

type Plan = Pick<Shot, "shot_type" | "duration" | "description" | "video_prompt"> & {
  subject: string;
};

export function planShots(scene: Scene, genre: string): Shot[] {
  const { look } = taleOf(genre);
  const setting = [scene.location, scene.time_of_day].filter(Boolean).join("，");
  const plans = [opening(scene, setting), ...scene.dialogues.map(speaking), closing(scene)];
  // Empty parts drop out before joining, so a scene without place and time leaves no stray comma
  // in the prompt.
  return plans.map(({ subject, ...plan }, index) => ({
    ...plan,
    shot_number: index + 1,
    image_prompt: [plan.shot_type, setting, subject.replace(/。$/, ""), look, "电影感光影"]
      .filter(Boolean)
      .join("，"),
    image_generation_status: "pending",
    video_generation_status: "pending",
    generated_images: [],
  }));
}

function opening({ description }: Scene, setting: string): Plan {
  return {
    shot_type: "全景",
    duration: 4,
    description: `${setting}。${description}`,
    subject: description,
    video_prompt: "镜头缓缓推入，交代环境",
  };
}

function speaking(line: Dialogue, index: number): Plan {
  const { character_name: name, content, emotion, action } = line;
  // Speaking time rounded up, plus one second: 12 characters give 3 + 1 = 4. From 31 characters
  // on, the cap of 8 applies.
  const duration = Math.min(Math.ceil(content.length / CHARACTERS_PER_SECOND) + 1, 8);
  if (name === NARRATOR)
    return {
      shot_type: "空镜",
      duration,
      description: `旁白：“${content}”`,
      subject: "没有人物的安静画面",
      video_prompt: "镜头缓慢横移，光影流动",
    };

  const manner = [emotion, action].filter(Boolean).join("，");
  // The index counts narrator lines too, so each of them uses up one step of the cycle.
  return {
    shot_type: SPEAKING_SHOTS[index % SPEAKING_SHOTS.length]!,
    duration,
    description: `${name}${manner && `（${manner}）`}：“${content}”`,
    subject: [name, manner].filter(Boolean).join("，"),
    video_prompt: `${name}${action || "看向对方"}，开口说话`,
  };
}

function closing({ stage_direction, description }: Scene): Plan {
  const subject = stage_direction || description;
  return {
    shot_type: "特写",
    duration: 3,
    description: subject,
    subject,
    video_prompt: "镜头缓缓拉远，定格",
  };
}
