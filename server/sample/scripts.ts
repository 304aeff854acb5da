import type { Backend } from "../Backend";
import { SAMPLE_PEOPLE } from "./people";
import { pictureUrl } from "./resources";

const [lin] = SAMPLE_PEOPLE;
const REQUEST = "写一部四集的爱情短剧《第三条规矩》";

/** A script half written: its first episode has scenes, of which the first is planned in shots. */
export function addSampleScripts({ projects, screenwriter: writer }: Backend): void {
  const { project, episodes } = writer.begin(lin.id, REQUEST);
  const { scenes } = writer.writeEpisode(lin.id, episodes[0]!.id);
  writer.planScene(lin.id, scenes[0]!.id);

  projects.change(projects.find(lin.id, project.id), {
    cover_image_url: pictureUrl("script-third-rule"),
  });
}
