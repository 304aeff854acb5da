/*
 * Shows a button for each kind of work that can be generated and hands the chosen kind to
 * `onChoose`. Without that property, `openForm` asks for a login and then opens the form's page.
 */
import { session } from "../api/Session";
import imageIcon from "./assets/image.svg";
import videoIcon from "./assets/video.svg";
import styles from "./FormCards.module.css";
import { formPages } from "./formPages";
import type { WorkKind } from "./GenerationModel";

/**
 * `as const` keeps each `kind` a literal, so that it fits `WorkKind`.
 */
const FORMS = [
  { kind: "video", label: "视频生成", hint: "让一句话动起来", icon: videoIcon },
  { kind: "image", label: "图片生成", hint: "画出你想到的", icon: imageIcon },
] as const;

export const FormCards = ({ onChoose = openForm }: { onChoose?: (kind: WorkKind) => unknown }) => (
  <div className={styles.forms}>
    {FORMS.map(({ kind, label, hint, icon }) => (
      <button key={kind} type="button" onClick={() => onChoose(kind)}>
        <img src={icon} alt="" width={34} height={34} />
        <span>
          <strong>{label}</strong>
          <small>{hint}</small>
        </span>
      </button>
    ))}
  </div>
);

async function openForm(kind: WorkKind): Promise<void> {
  // Without a login nothing opens. The promise of the opened page isn't awaited, so `openForm` is
  // done as soon as the page is on its way.
  if (await session.login()) void formPages[kind].open({});
}
