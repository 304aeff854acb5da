/*
 * Serves the sheet of one face. It looks the face up by id in the market's list, so that face, tie
 * and isGone follow each reload, and it runs the cart and edit actions on what it finds.
 */
import { makeAutoObservable } from "mobx";
import type { FaceModel } from "../../../api/FaceModel";
import { uploadFacePage } from "../uploadFacePage";
import { getUserInfoAll } from "../../../api/users";
import { Loaded } from "../../../kernel/Loaded";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { pages } from "../../../kernel/PageStack";
import { createFaceCartItem } from "../../../saved/CartController";
import { addToCart } from "../../../services/market/addToCart";
import type { FaceMarketController } from "./FaceMarketController";
import { type Tie, tieTo } from "../../../services/market/tieTo";

export class FaceOffer {
  /**
   * The arrow reads opened only when the loading starts, after the constructor has set it.
   */
  readonly maker = new Loaded(() => getUserInfoAll(this.opened.userId));
  readonly #acts = new OneAtATime();

  constructor(
    private readonly market: FaceMarketController,
    private readonly opened: FaceModel,
  ) {
    makeAutoObservable(this);
  }

  onOpen(): void {
    void this.maker.refresh();
  }

  get face(): FaceModel {
    // Once the list has lost the face, the one first opened stands in, so the sheet has something
    // to draw until it is taken away.
    return this.current ?? this.opened;
  }

  get isGone(): boolean {
    return this.current === undefined;
  }

  get tie(): Tie {
    return tieTo(this.face, "face");
  }

  addToCart(): void {
    void this.#acts.run(() => addToCart(createFaceCartItem(this.face)));
  }

  openCart(): void {
    void pages.open("/cart");
  }

  edit(): void {
    const { id, name, description, tags, isPublic, price, imageUrls } = this.face;
    const faceData = { id, name, description, tags, isPublic, price, imageUrls };
    void this.#acts.run(() => uploadFacePage.open({ isEdit: true, faceData }));
  }

  /**
   * Compares ids and not objects, since a reload may bring a new FaceModel for the same face.
   */
  private get current(): FaceModel | undefined {
    return this.market.faces.items.find(({ id }) => id === this.opened.id);
  }
}
