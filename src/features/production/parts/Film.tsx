/*
 * Shows an episode's joined video with its download button, and a hint when the clips have changed
 * since it was joined. The old film can still be played and saved then. Further buttons come from
 * the caller as `children` and stand beside the download.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { Icon } from "../../../ui/Icon";
import type { ProductionController } from "../ProductionController";
import { hasOldFilm, openingOf } from "../shotRules";
import { ClipView } from "./ClipView";
import { saveVideo } from "./saveVideo";
import tab from "./tab.module.css";

interface Props {
  controller: ProductionController;
  place: string;
  url: string;
  /**
   * Without it `saveVideo` makes up a name from the current time.
   */
  fileName?: string;
  children: ReactNode;
}

export const Film = observer(({ controller, place, url, fileName, children }: Props) => {
  // Needs a chosen episode: its opening picture serves as poster, and its title as label.
  const episode = controller.episode!;
  return (
    <section className={tab.card}>
      <div className={tab.film}>
        <ClipView
          controller={controller}
          place={place}
          url={url}
          posterUrl={openingOf(episode)}
          label={episode.title}
        />
      </div>
      {hasOldFilm(episode) && (
        <p className={tab.old}>镜头视频在拼接后有改动，重新拼接后成片才会更新</p>
      )}
      <div className={tab.acts}>
        <button type="button" className={tab.act} onClick={() => void saveVideo(url, fileName)}>
          <Icon name="download" size={16} />
          下载视频
        </button>
        {children}
      </div>
    </section>
  );
});
