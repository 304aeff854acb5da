import { session } from "../../api/Session";
import { Destination } from "../../kernel/Destination";
import type { Post } from "../Post";

interface GenerationVisit {
  readonly post_id: string;
  /** What the work was made with. */
  readonly initialParams: Post["aiPromptSummary"];
}

export const imageFormPage = new Destination<GenerationVisit>(() => "/create/image-gen");
export const videoFormPage = new Destination<GenerationVisit>(() => "/create/video-gen");

/** Opens the form that made this work, filled in as it was. */
export async function createSame({ id, aiPromptSummary }: Post): Promise<void> {
  if (!session.requireLogin()) return;
  const { generationType, generation_mode } = aiPromptSummary;
  const form = (generationType ?? generation_mode) === "ai_photo" ? imageFormPage : videoFormPage;
  await form.open({ post_id: id, initialParams: aiPromptSummary });
}
