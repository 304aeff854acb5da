/*
 * Offers the ways to start a work: two large cards for the generation forms and a row of smaller
 * buttons for other routes. The cards go through a login step before the form opens, while the
 * smaller buttons open their route directly. Both are drawn from fixed tables, so a new entry
 * needs no change in the markup.
 */
import { session } from "../../api/Session";
import { formPages } from "../../generation/formPages";
import type { WorkKind } from "../../generation/GenerationModel";
import { pages } from "../../kernel/PageStack";
import facesIcon from "./assets/faces.svg";
import imageIcon from "./assets/image.svg";
import paintingIcon from "./assets/painting.svg";
import portraitIcon from "./assets/portrait.svg";
import scriptsIcon from "./assets/scripts.svg";
import textVideoIcon from "./assets/text-video.svg";
import videoIcon from "./assets/video.svg";
import writeIcon from "./assets/write.svg";
import styles from "./WaysToCreate.module.css";

/**
 * `as const` keeps each kind a literal, which lets it be passed as a WorkKind. With plain strings
 * the call of openForm wouldn't compile.
 */
const FORMS = [
  { kind: "video", label: "视频生成", hint: "让一句话动起来", icon: videoIcon },
  { kind: "image", label: "图片生成", hint: "画出你想到的", icon: imageIcon },
] as const;

/**
 * The route is also the React key, so it must be unique here.
 */
const DOORS = [
  { route: "/script/list", label: "写剧本", icon: writeIcon },
  { route: "/market", label: "剧本市场", icon: scriptsIcon },
  { route: "/face/market", label: "人脸市场", icon: facesIcon },
  { route: "/ai-photo", label: "AI写真", icon: portraitIcon },
  { route: "/text-to-video", label: "文字成片", icon: textVideoIcon },
  { route: "/scene-painting", label: "场景绘画", icon: paintingIcon },
];

/** The two ways that lead everywhere. A guest signs in first. */
export const FormCards = () => (
  <div className={styles.forms}>
    {FORMS.map(({ kind, label, hint, icon }) => (
      <button key={kind} type="button" onClick={() => void openForm(kind)}>
        <img src={icon} alt="" width={34} height={34} />
        <span>
          <strong>{label}</strong>
          <small>{hint}</small>
        </span>
      </button>
    ))}
  </div>
);

/** Smaller ones, each for one purpose. */
export const Doors = () => (
  <nav className={styles.doors} aria-label="更多创作方式">
    {DOORS.map(({ route, label, icon }) => (
      <button key={route} type="button" onClick={() => void pages.open(route)}>
        <span>
          <img src={icon} alt="" width={26} height={26} />
        </span>
        {label}
      </button>
    ))}
  </nav>
);

/**
 * Shared by the cards; the kind picks the form page.
 */
async function openForm(kind: WorkKind): Promise<void> {
  // Waits for the outcome of the login, and opens nothing if it comes back false. The form starts
  // with an empty set of options.
  if (await session.login()) void formPages[kind].open({});
}
