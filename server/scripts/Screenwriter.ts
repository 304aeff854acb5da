import type { Character, Episode, Project, Scene, Shot } from "./Project";
import type { Projects } from "./Projects";
import { Refusal } from "../Refusal";
import type { Store } from "../store";
import { planShots } from "./story/planShots";
import { rewriteScript } from "./story/rewriteScript";
import { type Outline, writeOutline } from "./story/writeOutline";
import { writeScenes } from "./story/writeScenes";

/** A request with this word fails, so that failures can be tried out. */
const FAILING = "失败";

interface Beginning {
  readonly outline: Outline;
  readonly project: Project;
  readonly characters: readonly Character[];
  readonly episodes: readonly Episode[];
}

/** Writes scripts, and keeps what is written in people's projects. */
export class Screenwriter {
  constructor(
    private readonly store: Store,
    private readonly projects: Projects,
  ) {}

  /** Begins a script anew, in its project or in a new one. */
  begin(accountId: string, request: string, projectId?: string): Beginning {
    refuseFailing(request);
    const outline = writeOutline(request);
    const { title, overview: description, genre } = outline;
    return this.store.transaction(() => {
      const former = projectId ? this.projects.find(accountId, projectId) : undefined;
      if (former) this.projects.clear(former);
      const texts = { title, description, genre };
      const project = former
        ? this.projects.change(former, texts)
        : this.projects.add(accountId, texts);
      return {
        outline,
        project,
        characters: outline.characters.map((player) => this.projects.addCharacter(project, player)),
        episodes: outline.episodes.map(({ summary, ...episode }) =>
          this.projects.addEpisode(project, { ...episode, description: summary }),
        ),
      };
    });
  }

  /** Writes an episode's scenes anew. The names are the cast's latest, where they differ. */
  writeEpisode(accountId: string, id: string, names: readonly (string | undefined)[] = []) {
    const episode = this.projects.findEpisode(accountId, id);
    refuseFailing(episode.title + episode.description);

    const project = this.projects.find(accountId, episode.project_id);
    const cast = this.projects.charactersOf(project);
    const drafts = writeScenes({
      genre: project.genre,
      overview: project.description,
      cast: cast.map((player, index) => ({ ...player, name: names[index] || player.name })),
      title: episode.title,
      description: episode.description,
      titles: this.projects.episodesOf(project).map(({ title }) => title),
    });
    const scenes = this.store.transaction((): Scene[] => {
      this.projects.clearScenes(episode);
      return drafts.map((draft) => this.projects.addScene(episode, draft));
    });
    return { ...episode, scenes };
  }

  planScene(accountId: string, id: string): Shot[] {
    const scene = this.projects.findScene(accountId, id);
    refuseFailing(scene.description);
    const { genre } = this.projects.find(accountId, scene.project_id);
    const shots = planShots(scene, genre);
    this.projects.changeScene(scene, { shots });
    return shots;
  }

  /** Changes a script as the app holds it: the app keeps it when the person saves. */
  rewrite(script: unknown, instructions: string) {
    refuseFailing(instructions);
    return rewriteScript(script, instructions);
  }
}

function refuseFailing(text: string): void {
  if (text.includes(FAILING)) throw new Refusal(422, "剧本生成失败，请换个说法再试");
}
