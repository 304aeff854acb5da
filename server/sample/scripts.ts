import { planShots } from "../aiStandIn/screenwriter/story/planShots";
import { writeOutline } from "../aiStandIn/screenwriter/story/writeOutline";
import { writeScenes } from "../aiStandIn/screenwriter/story/writeScenes";
import type { Backend } from "../Backend";
import { SAMPLE_PEOPLE } from "./people";
import { pictureUrl } from "./resources";

const [lin] = SAMPLE_PEOPLE;

const SCRIPTS = [
  { request: "写一部三集的悬疑短剧《雨夜来信》", written: 3 },
  { request: "写一部五集的古装短剧《长安灯火》", written: 0 },
  { request: "写一部四集的爱情短剧《第三条规矩》", written: 1, cover: "script-third-rule" },
];

export function addSampleScripts({ projects, screenwriter }: Backend): void {
  for (const { request, written, cover } of SCRIPTS) {
    const { project } = screenwriter.begin(lin.id, writeOutline(request));
    const { genre, description: overview } = project;
    const cast = projects.charactersOf(project);
    const episodes = projects.episodesOf(project).slice(0, written);
    const [first] = episodes.flatMap((episode) => {
      const { title, description } = episode;
      const scenes = writeScenes({ genre, overview, cast, title, description });
      return scenes.map((scene) => projects.addScene(episode, scene));
    });
    if (!cover || !first) continue;
    projects.changeScene(first, { shots: planShots(first, genre) });
    projects.change(projects.find(lin.id, project.id), { cover_image_url: pictureUrl(cover) });
  }
}
