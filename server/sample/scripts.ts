import type { Backend } from "../Backend";
import { SAMPLE_PEOPLE } from "./people";
import { pictureUrl } from "./resources";

const [lin] = SAMPLE_PEOPLE;

const SCRIPTS = [
  { request: "写一部三集的悬疑短剧《雨夜来信》", written: 3 },
  { request: "写一部五集的古装短剧《长安灯火》", written: 0 },
  { request: "写一部四集的爱情短剧《第三条规矩》", written: 1, cover: "script-third-rule" },
];

export function addSampleScripts({ projects, screenwriter: writer }: Backend): void {
  for (const { request, written, cover } of SCRIPTS) {
    const outline = writer.outlineFor(lin.id, request);
    const { project, episodes } = writer.begin(lin.id, outline);
    const [first] = episodes.slice(0, written).flatMap(({ id }) => {
      const episode = projects.findEpisode(lin.id, id);
      return writer
        .writeEpisode(lin.id, id)
        .scenes.map((scene) => projects.addScene(episode, scene));
    });
    if (!cover || !first) continue;
    projects.changeScene(first, { shots: writer.planScene(lin.id, first.id) });
    projects.change(projects.find(lin.id, project.id), { cover_image_url: pictureUrl(cover) });
  }
}
