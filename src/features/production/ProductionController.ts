/*
 * Holds the state of one visit to the production page and opens the production behind it. onOpen
 * starts load, which ends by setting either director or error. The episodes, the shown episode and
 * the ratio are derived from the director's script and the stored setting, so they follow later
 * changes. Tab changes go back through keep, so that a reload can return to the same tab.
 */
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
import { hasOldFilm, openingOf, ratioOf } from "./shotRules";

const TAB_INDEXES = [0, 1, 2, 3];
/**
 * The index of the film tab, which must agree with the order of TABS in ProductionPage.
 */
const FILM = 3;
const DEFAULT_RATIO: string = "9:16";

export class ProductionController {
  readonly scope = new Scope();
  director: Director | undefined = undefined;
  error: unknown = undefined;
  tab: number;
  /**
   * While this is empty or matches no episode, the first episode is shown.
   */
  private episodeId = "";
  /** The place of the video that has a player, or "" for none. */
  playing = "";
  readonly #scriptId: string;
  readonly #ratioKey: string;
  readonly #keep: (visit: ProductionVisit) => void;

  /** `keep` stores the visit for a reload. */
  constructor(visit: ProductionVisit, keep: (visit: ProductionVisit) => void) {
    // The project id wins over the script id. With neither, the empty id makes isMissing true and
    // nothing is loaded.
    this.#scriptId = visit.projectId ?? visit.scriptId ?? "";
    this.#keep = keep;
    // The tab may come from the page's address, which can contain anything.
    this.tab = TAB_INDEXES.find((tab) => tab === Number(visit.initialTab)) ?? 0;
    this.#ratioKey = ownedKey(`ratio_${this.#scriptId}`, session.currentUser?.id);
    // Both are observed by reference: replacing them updates the page, but MobX does not convert
    // what is inside.
    makeAutoObservable(this, { director: observableRef, error: observableRef });
  }

  onOpen(): void {
    this.#remember();
    if (!this.#scriptId) return;
    void this.load();
    // The production ends when the login expires, so it is opened again after the next login.
    this.scope.add(session.onPersonChange(() => session.isAuthenticated && void this.load()));
  }

  /**
   * Also runs on a retry and after a login, so it clears the former error first.
   */
  async load(): Promise<void> {
    this.error = undefined;
    try {
      const production = await openProduction(this.#scriptId);
      // Ties leaving the production to the scope of this page.
      this.scope.add(() => production.leave());
      // Code after an await is outside the action, so the change needs its own.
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

  get episode(): EpisodeModel | undefined {
    return this.episodes.find(({ id }) => id === this.episodeId) ?? this.episodes[0];
  }

  showTab(tab: number): void {
    this.tab = tab;
    // Emptying this takes the player away when the tab changes.
    this.playing = "";
    this.#remember();
  }

  showEpisode({ id }: EpisodeModel): void {
    this.episodeId = id;
    this.playing = "";
  }

  /** The ratio for new pictures and videos. */
  get ratio(): string {
    // The person's own choice comes first, then the ratio found in the episodes, then 9:16.
    return GStorage.projects.get(this.#ratioKey, ratioOf(this.episodes) ?? DEFAULT_RATIO);
  }

  setRatio(ratio: string): void {
    bestEffort(GStorage.projects.put(this.#ratioKey, ratio));
  }

  play(place: string): void {
    this.playing = place;
  }

  async publish(): Promise<void> {
    const shown = this.episode;
    // Prefers the shown episode if it has a film, then the first one that has, then the shown one
    // even without.
    const episode = shown && isFinished(shown) ? shown : (this.episodes.find(isFinished) ?? shown);
    if (!episode) return void episodePage.open({});
    if (hasOldFilm(episode)) {
      const choices = [
        { label: "重新拼接", value: "join" },
        { label: "仍然发布现有成片", value: "publish" },
      ];
      const choice = await ActionSheet.show(choices, "镜头视频在拼接后有改动");
      if (choice === "join") return this.joinAgain(episode);
      // Closing the sheet without a choice publishes nothing.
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

  write(): void {
    const { location, args } = scriptPage.to({ projectId: this.#scriptId });
    // If the script page lies directly below, going back to it avoids a second copy; otherwise it
    // takes the place of this page.
    if (pages.previousRoute === location) pages.close();
    else pages.replace(pages.topPage!, location, args);
  }

  #remember(): void {
    this.#keep({ projectId: this.#scriptId, initialTab: this.tab });
  }
}

const isFinished = ({ finalVideoUrl }: EpisodeModel) => Boolean(finalVideoUrl);
