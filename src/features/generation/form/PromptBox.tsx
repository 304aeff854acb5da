import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { messageOf } from "../../../api/ApiError";
import { picker } from "../../../platform/picker";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { countCharacters } from "../../../ui/format/countCharacters";
import { firstCharacters } from "../../../ui/format/firstCharacters";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import type { FormController } from "./FormController";
import styles from "./PromptBox.module.css";

const LONGEST_PROMPT = 1000;

const TEXTS = {
  image: { title: "风格描述", hint: "请输入风格描述，如：古风、水彩、油画、卡通等..." },
  video: {
    title: "创意描述",
    hint: "请输入创意描述，如：一朵盛开的向日葵，在阳光下随风摇曳...",
  },
};

/** What the result is to show, in the person's words, and what is to be heard in it. */
export const PromptBox = observer(({ form }: { form: FormController }) => {
  const section = useRef<HTMLElement>(null);
  const { title, hint } = TEXTS[form.kind];
  const { prompt } = form.settings;
  const takesAudio = form.model && form.model.audio !== "none";

  return (
    <section ref={section} className={styles.section}>
      <h2>{title}</h2>
      <label className={styles.box}>
        <textarea
          aria-label={title}
          placeholder={hint}
          value={prompt}
          onChange={({ target }) =>
            form.choose({ prompt: firstCharacters(target.value, LONGEST_PROMPT) })
          }
          onFocus={() => section.current!.scrollIntoView({ behavior: "smooth" })}
        />
        <span className={styles.foot}>
          {takesAudio && <AudioChip form={form} />}
          <small>
            {countCharacters(prompt)}/{LONGEST_PROMPT}
          </small>
        </span>
      </label>
    </section>
  );
});

const AudioChip = observer(({ form }: { form: FormController }) => {
  const { audio } = form.media;

  async function pick() {
    try {
      const file = await picker.pickAudio();
      if (file) await form.media.set("audio", file);
    } catch (error) {
      CustomSnackBar.showCenterToast(`选择音频失败: ${messageOf(error)}`);
    }
  }

  if (audio?.isUnderWay)
    return (
      <span className={styles.audio}>
        <Spinner size={14} />
        上传中...
      </span>
    );
  if (!audio || audio.hasFailed)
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

function nameOf(source: File | string): string {
  if (typeof source !== "string") return source.name;
  return decodeURIComponent(new URL(source).pathname.split("/").at(-1)!) || "已上传音频";
}
