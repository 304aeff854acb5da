import { makeAutoObservable, observableRef, runInAction } from "mobx";
import { session } from "../../api/Session";
import type { EpisodeModel } from "../../api/scripts/EpisodeModel";
import { bestEffort } from "../../kernel/bestEffort";
import { pages } from "../../kernel/PageStack";
import { Scope } from "../../kernel/Scope";
import { episodePage, type ProductionVisit, scriptPage } from "../../scripts/scriptPages";
import { GStorage } from "../../storage/GStorage";
import { ownedKey } from "../../storage/owned";
import { ActionSheet } from "../../ui/ActionSheet";
import { Director } from "./Director";
import { openProduction } from "./jobs/openProduction";
import { DEFAULT_RATIO } from "./parts/ratios";
import { hasOldFilm, openingOf, ratioOf } from "./shotRules";

const TAB_INDEXES = [0, 1, 2, 3];
const FILM = 3;

/** The page on which a written script becomes episodes to watch. */
export class ProductionController {
  readonly scope = new Scope();
  director: Director | undefined = undefined;
  error: unknown = undefined;
  tab: number;
  private episodeId = "";
  /** The shot or episode whose video is on. */
  playing = "";
  readonly #scriptId: string;
  readonly #ratioKey: string;
  readonly #keep: (visit: ProductionVisit) => void;

  /** `keep` has a reload open the same again. */
  constructor(visit: ProductionVisit, keep: (visit: ProductionVisit) => void) {
    this.#scriptId = visit.projectId ?? visit.scriptId ?? "";
    this.#keep = keep;
    // It may come from an address, where anything can stand.
    this.tab = TAB_INDEXES.find((tab) => tab === Number(visit.initialTab)) ?? 0;
    this.#ratioKey = ownedKey(`ratio_${this.#scriptId}`, session.currentUser?.id);
    makeAutoObservable(this, { director: observableRef, error: observableRef });
  }

  onOpen(): void {
    this.#remember();
    if (!this.#scriptId) return;
    void this.load();
    // The production ended with a login that ran out, and goes on with the next.
    this.scope.add(session.onPersonChange(() => session.isAuthenticated && void this.load()));
  }

  async load(): Promise<void> {
    this.error = undefined;
    try {
      const production = await openProduction(this.#scriptId);
      this.scope.add(() => production.leave());
      runInAction(() => (this.director = new Director(production, () => this.ratio)));
    } catch (error) {
      runInAction(() => (this.error = error));
    }
  }

  get isMissing(): boolean {
    return !this.#scriptId;
  }

  get episodes(): readonly EpisodeModel[] {
    return this.director?.script.episodes ?? [];
  }

  /** The one on show, in all tabs. */
  get episode(): EpisodeModel | undefined {
    return this.episodes.find(({ id }) => id === this.episodeId) ?? this.episodes[0];
  }

  showTab(tab: number): void {
    this.tab = tab;
    this.playing = "";
    this.#remember();
  }

  showEpisode({ id }: EpisodeModel): void {
    this.episodeId = id;
    this.playing = "";
  }

  /** Stays with the script, also on another device: clips of different shapes can't be joined. */
  get ratio(): string {
    return GStorage.projects.get(this.#ratioKey, ratioOf(this.episodes) ?? DEFAULT_RATIO);
  }

  setRatio(ratio: string): void {
    bestEffort(GStorage.projects.put(this.#ratioKey, ratio));
  }

  /** Any other video ends with it. */
  play(place: string): void {
    this.playing = place;
  }

  /** The episode on show or, as long as that has no film, the first that has one. */
  async publish(): Promise<void> {
    const shown = this.episode;
    const episode = shown && isFinished(shown) ? shown : (this.episodes.find(isFinished) ?? shown);
    if (!episode) return void episodePage.open({});
    if (hasOldFilm(episode)) {
      const choices = [
        { label: "重新拼接", value: "join" },
        { label: "仍然发布现有成片", value: "publish" },
      ];
      const choice = await ActionSheet.show(choices, "镜头视频在拼接后有改动");
      if (choice === "join") return this.joinAgain(episode);
      if (!choice) return;
    }
    const thumbnailUrl = episode.thumbnailUrl ?? openingOf(episode);
    void episodePage.open({ episodeId: episode.id, episode: episode.copyWith({ thumbnailUrl }) });
  }

  private async joinAgain(episode: EpisodeModel): Promise<void> {
    this.showEpisode(episode);
    this.showTab(FILM);
    await this.director?.join(episode);
  }

  /** The script takes this page's place, unless it lies right below. */
  write(): void {
    const { location, args } = scriptPage.to({ projectId: this.#scriptId });
    if (pages.previousRoute === location) pages.close();
    else pages.replace(pages.topPage!, location, args);
  }

  #remember(): void {
    this.#keep({ projectId: this.#scriptId, initialTab: this.tab });
  }
}

const isFinished = ({ finalVideoUrl }: EpisodeModel) => Boolean(finalVideoUrl);
