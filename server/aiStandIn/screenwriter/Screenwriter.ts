import { randomUUID } from "node:crypto";
import { Refusal } from "../../Refusal";
import type { Store } from "../../store";
import { readScript } from "./changes/AppScript";
import { rewriteScript } from "./changes/rewriteScript";
import type { Project, Shot } from "../../scripts/Project";
import type { Projects } from "../../scripts/Projects";
import { planShots } from "./story/planShots";
import { readNextWish } from "./story/readNextWish";
import { type Outline, outlineOf, writeOutline } from "./story/writeOutline";
import { writeScenes } from "./story/writeScenes";
import { answerTalk } from "./talk/answerTalk";
import { isPlainQuestion } from "./talk/smallTalk";

/** Writing fails for a text with this word, so that failures can be tried out. */
const FAILING = "演示失败";

interface Identified {
  readonly id: string;
}

interface Beginning {
  readonly project: Project;
  readonly characters: readonly Identified[];
  readonly episodes: readonly Identified[];
}

export class Screenwriter {
  keepsAtOnce = false;

  constructor(
    private readonly store: Store,
    private readonly projects: Projects,
  ) {}

  /** Without a project id, also begins a new project. */
  begin(accountId: string, outline: Outline, projectId?: string): Beginning {
    if (!projectId || this.keepsAtOnce) return this.keep(accountId, outline, projectId);
    return {
      project: this.projects.find(accountId, projectId),
      characters: outline.characters.map(withId),
      episodes: outline.episodes.map(withId),
    };
  }

  /** `names` are the cast's latest names, which the app may not have saved yet. */
  writeEpisode(
    accountId: string,
    id: string,
    { names = [], told = "" }: { names?: readonly (string | undefined)[]; told?: string } = {},
  ) {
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
      told,
    });
    return { ...episode, scenes: drafts.map(withId) };
  }

  planScene(accountId: string, id: string): Shot[] {
    const scene = this.projects.findScene(accountId, id);
    refuseFailing(scene.description);
    return planShots(scene, this.projects.find(accountId, scene.project_id).genre);
  }

  /** Saves nothing. */
  rewrite(sent: unknown, instructions: string) {
    refuseFailing(instructions);
    const asked = isPlainQuestion(instructions) && answered(sent, instructions);
    if (asked) return asked;
    try {
      const { message, ...script } = rewriteScript(sent, instructions);
      return { script, message };
    } catch (refusal) {
      // A message that can't be followed may be small talk.
      const answer = refusal instanceof Refusal && answered(sent, instructions);
      if (!answer) throw refusal;
      return answer;
    }
  }

  /** Continues the story of the project, if there is one. */
  outlineFor(accountId: string, request: string, projectId?: string): Outline {
    refuseFailing(request);
    const script = projectId && this.scriptOf(this.projects.find(accountId, projectId));
    const answer = answerTalk(request, script || { characters: [], episodes: [] });
    if (answer) throw new Refusal(422, answer);
    if (!script || script.episodes.length === 0) return writeOutline(request);
    const { title, genre, description: overview } = script;
    const characters = script.characters.map(({ name, role, description, tags }) => ({
      name,
      role,
      description,
      tags,
    }));
    const events = script.episodes.map(({ description }) => description);
    const wish = readNextWish(request, { title, genre, overview, characters, events });
    return outlineOf(wish, request + events.join(""));
  }

  private scriptOf(project: Project) {
    return {
      ...project,
      characters: this.projects.charactersOf(project),
      episodes: this.projects.episodesOf(project).map((episode) => ({
        ...episode,
        episodeNumber: episode.episode_number,
        scenes: this.projects.scenesOf(episode),
      })),
    };
  }

  private keep(accountId: string, outline: Outline, projectId?: string): Beginning {
    const { title, overview: description, genre } = outline;
    return this.store.transaction(() => {
      const project = projectId
        ? this.projects.find(accountId, projectId)
        : this.projects.add(accountId, { title, description, genre });
      this.projects.removeParts(project);
      return {
        project,
        characters: outline.characters.map((player) => this.projects.addCharacter(project, player)),
        episodes: outline.episodes.map(({ summary, ...episode }) =>
          this.projects.addEpisode(project, { ...episode, description: summary }),
        ),
      };
    });
  }
}

function answered(sent: unknown, said: string) {
  const script = readScript(sent);
  const message = answerTalk(said, script);
  if (!message) return undefined;
  const { title, description: overview, genre, characters } = script;
  return { script: { title, overview, genre, characters, episodes: [] }, message };
}

const withId = <Part extends object>(part: Part) => ({ ...part, id: randomUUID() as string });

function refuseFailing(text: string): void {
  if (text.includes(FAILING)) throw new Refusal(502, "剧本生成失败，请换个说法再试");
}
