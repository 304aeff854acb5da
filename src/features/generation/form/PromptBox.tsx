/*
 * Lets the user write the prompt of a generation and attach an audio file to it. Text goes to the
 * form through `form.choose`, audio through `form.media`, and the observers redraw from there, so
 * nothing is stored here. `AudioChip` is shared: it sits inside the text box in `PromptBox` and
 * stands alone in `AudioBox`.
 */
import { observer } from "mobx-react-lite";
import { messageOf } from "../../../api/ApiError";
import { picker } from "../../../platform/picker";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { FormSection } from "../../../ui/form/FormSection";
import { TextBox } from "../../../ui/form/TextBox";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import type { FormController } from "./FormController";
import styles from "./PromptBox.module.css";

const LONGEST_PROMPT = 1000;

/**
 * Keyed by `form.kind`, so a further kind needs an entry here. The title also serves as the text
 * box's spoken label.
 */
const TEXTS = {
  image: { title: "风格描述", hint: "请输入风格描述，如：古风、水彩、油画、卡通等..." },
  video: {
    title: "创意描述",
    hint: "请输入创意描述，如：一朵盛开的向日葵，在阳光下随风摇曳...",
  },
};

export const PromptBox = observer(({ form }: { form: FormController }) => {
  const { title, hint } = TEXTS[form.kind];

  return (
    <FormSection title={title}>
      <TextBox
        hint={hint}
        aria-label={title}
        lines={5}
        mostLines={12}
        limit={LONGEST_PROMPT}
        value={form.settings.prompt}
        onText={(prompt) => form.choose({ prompt })}
      >
        {form.takesAudio && <AudioChip form={form} />}
      </TextBox>
    </FormSection>
  );
});

/** Replaces `PromptBox` in a form that remakes a post, where the prompt can't be changed. */
export const AudioBox = observer(
  ({ form }: { form: FormController }) =>
    form.takesAudio && (
      <FormSection title="添加音频">
        <div className={styles.alone}>
          <AudioChip form={form} />
        </div>
      </FormSection>
    ),
);

/**
 * Shows one of three faces: progress while sending, the add button when there is no audio or its
 * upload failed, and otherwise the file name with a remove button. After a failure a tap opens the
 * picker again instead of resending the old file.
 */
const AudioChip = observer(({ form }: { form: FormController }) => {
  const { audio } = form.media;

  async function pick() {
    try {
      const file = await picker.pickAudio();
      // Without a file nothing changes, so audio already in the form stays. Awaiting `set` brings
      // its errors into the catch below as well.
      if (file) await form.media.set("audio", file);
    } catch (error) {
      CustomSnackBar.showCenterToast(`选择音频失败: ${messageOf(error)}`);
    }
  }

  if (audio?.state === "sending")
    return (
      <span className={styles.audio}>
        <Spinner size={14} />
        上传中...
      </span>
    );
  if (!audio || audio.state === "failed")
    return (
      <button type="button" className={styles.audio} onClick={() => void pick()}>
        <Icon name="addCircle" size={18} />
        上传音频
        {form.model?.audio === "required" && <em>*</em>}
      </button>
    );
  return (
    <span className={styles.audio}>
      <Icon name="volume" size={18} />
      <span className={styles.file}>{nameOf(audio.source)}</span>
      <button
        type="button"
        className={styles.remove}
        aria-label="移除音频"
        onClick={() => form.media.remove("audio")}
      >
        <Icon name="clear" size={18} />
      </button>
    </span>
  );
});

/**
 * A `File` has its own name. For a string the last path segment is decoded: "audio/my%20song.mp3"
 * gives "my song.mp3", and a path ending in "/" gives an empty segment and so the fallback text.
 * `split` returns at least one element, which is why the `!` holds.
 */
function nameOf(source: File | string): string {
  if (typeof source !== "string") return source.name;
  return decodeURIComponent(source.split("/").at(-1)!) || "已上传音频";
}
