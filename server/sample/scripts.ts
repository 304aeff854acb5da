import type { Backend } from "../Backend";
import { Projects } from "../scripts/Projects";
import { Screenwriter } from "../scripts/Screenwriter";
import { SAMPLE_PEOPLE } from "./people";
import { pictureUrl } from "./resources";

const [lin] = SAMPLE_PEOPLE;
const REQUEST = "写一部四集的爱情短剧《第三条规矩》";

/** A script half written: its first episode has scenes, of which the first is planned in shots. */
export function addSampleScripts(backend: Backend): void {
  const writer = new Screenwriter(backend);
  const { project, episodes } = writer.begin(lin.id, REQUEST);
  const { scenes } = writer.writeEpisode(lin.id, episodes[0]!.id);
  writer.planScene(lin.id, scenes[0]!.id);

  const projects = new Projects(backend.store, backend.clock);
  projects.change(projects.find(lin.id, project.id), {
    cover_image_url: pictureUrl("script-third-rule"),
  });
}
