/*
 * Holds the state of the face market: one list of faces, and the category, search and filters that
 * narrow it on the client. onOpen starts the loading and follows purchases within scope, so a
 * change of person or a shrunken cart loads the list again. Whether a login is wanted is derived
 * from the list's error and the session, never stored.
 */
import { makeAutoObservable } from "mobx";
import { ApiError, refusesWith } from "../../../api/ApiError";
import type { FaceModel } from "../../../api/FaceModel";
import { getPublicFaces } from "../../../api/faces";
import { session } from "../../../api/Session";
import { uploadFacePage } from "../uploadFacePage";
import { PagedList } from "../../../kernel/PagedList";
import { Scope } from "../../../kernel/Scope";
import { ownFaces } from "../../../saved/faceLists";
import { followPurchases } from "../../../services/market/followPurchases";
import { ALL_FACES, type Category, type FaceFilter, filterFaces } from "./filterFaces";

/** Some servers refuse guests with another status than 401. */
const LOGIN_WANTED = /登录|401|Authentication required|No credentials provided/;

export class FaceMarketController {
  readonly scope = new Scope();
  readonly faces = new PagedList(async () => ({ items: await fetchFaces(), hasMore: false }));
  selectedCategory: Category = ALL_FACES;
  searchQuery = "";
  readonly selectedFilters = new Set<FaceFilter>();

  constructor() {
    // Without autoBind, so methods must be called on the market, as in `() =>
    // market.search(text)`, and not handed over bare.
    makeAutoObservable(this);
  }

  onOpen(): void {
    void this.faces.refresh();
    followPurchases(this.scope, {
      // The list holds private faces of whoever loaded it, so another person needs a list begun
      // anew.
      personChanged: () => void this.faces.restart(),
      cartShrunk: () => void this.faces.refresh(),
    });
  }

  get needsLogin(): boolean {
    const { error, items } = this.faces;
    // Faces already loaded stay on screen even if a later refresh is refused.
    if (session.isAuthenticated || items.length > 0) return false;
    return refusesWith(error, LOGIN_WANTED) || (error instanceof ApiError && error.status === 401);
  }

  /** The category is a parameter, since two tabs are visible during a swipe. */
  filteredFaces(faces: readonly FaceModel[], category: Category): readonly FaceModel[] {
    const { searchQuery, selectedFilters: filters } = this;
    return filterFaces(faces, { category, searchQuery, filters });
  }

  selectCategory(category: Category): void {
    this.selectedCategory = category;
  }

  search(query: string): void {
    this.searchQuery = query;
  }

  toggleFilter(filter: FaceFilter): void {
    // delete returns true if the filter was set, and then it is simply gone; otherwise it is
    // added.
    if (!this.selectedFilters.delete(filter)) this.selectedFilters.add(filter);
  }

  async uploadOwn(): Promise<void> {
    if (await session.login()) void uploadFacePage.open({});
  }
}

/**
 * Own faces are asked for only when signed in, and a failure there counts as having none, so the
 * public ones still appear. A failure of getPublicFaces fails the whole load, which is what
 * needsLogin looks at.
 */
async function fetchFaces(): Promise<FaceModel[]> {
  const [own, offered] = await Promise.all([
    session.isAuthenticated ? ownFaces.load().catch(() => []) : [],
    getPublicFaces(),
  ]);
  // One's own public faces are already among those offered. Left in, they would appear twice, with
  // the same id as key in the grid.
  return [...own.filter(({ isPublic }) => !isPublic), ...offered];
}
