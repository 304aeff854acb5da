/*
 * Renders a navigation block of buttons, one for each entry of a fixed table, and opens the
 * entry's route on the page stack when its button is pressed. It holds no state and makes no login
 * check of its own before opening a route.
 */
import { pages } from "../../kernel/PageStack";
import facesIcon from "./assets/faces.svg";
import paintingIcon from "./assets/painting.svg";
import portraitIcon from "./assets/portrait.svg";
import scriptsIcon from "./assets/scripts.svg";
import textVideoIcon from "./assets/text-video.svg";
import writeIcon from "./assets/write.svg";
import styles from "./CreationLinks.module.css";

/**
 * Drawn in this order. The route doubles as the React key, so two entries must not share one.
 */
const LINKS = [
  { route: "/script/list", label: "写剧本", icon: writeIcon },
  { route: "/market", label: "剧本市场", icon: scriptsIcon },
  { route: "/face/market", label: "人脸市场", icon: facesIcon },
  { route: "/ai-photo", label: "AI写真", icon: portraitIcon },
  { route: "/text-to-video", label: "文字成片", icon: textVideoIcon },
  { route: "/scene-painting", label: "场景绘画", icon: paintingIcon },
];

export const CreationLinks = () => (
  <nav className={styles.links} aria-label="更多创作方式">
    {LINKS.map(({ route, label, icon }) => (
      <button key={route} type="button" onClick={() => void pages.open(route)}>
        <span>
          <img src={icon} alt="" width={26} height={26} />
        </span>
        {label}
      </button>
    ))}
  </nav>
);
