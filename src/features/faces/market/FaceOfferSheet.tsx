/*
 * Shows one face in a bottom sheet, with its pictures, words and maker, and a footer with what can
 * be done about it. All parts read from one FaceOffer and are observers, so a change in the cart
 * or the market's list redraws them while the sheet is open. If the face leaves the list, the
 * sheet removes its own page.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import type { FaceModel } from "../../../api/FaceModel";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { openPersonPage } from "../../../posts/people/openPersonPage";
import { BottomSheet } from "../../../ui/BottomSheet";
import { priceText } from "../../../ui/format/priceText";
import { CloseButton } from "../../../ui/CloseButton";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import { Tags } from "../../../ui/Tag";
import { UsernameText } from "../../../ui/UsernameText";
import type { FaceMarketController } from "./FaceMarketController";
import { FaceOffer } from "./FaceOffer";
import styles from "./FaceOfferSheet.module.css";
import { FacePictures } from "./FacePictures";

interface Props {
  market: FaceMarketController;
  opened: FaceModel;
}

export const FaceOfferSheet = observer(({ market, opened }: Props) => {
  const page = usePage();
  const offer = usePageController(() => new FaceOffer(market, opened));
  const { face, isGone } = offer;
  // Removing a page changes the stack, which must not happen during rendering, hence the effect.
  // It removes this very page and not whichever lies on top, as another may have been opened over
  // it.
  useEffect(() => {
    if (isGone) pages.remove(page);
  }, [isGone, page]);

  return (
    <BottomSheet label={face.name}>
      <div className={styles.sheet}>
        <FacePictures urls={face.imageUrls} />
        <CloseButton className={styles.close} size={20} />
        <div className={styles.words}>
          <h1>
            {face.name} <small>{face.profession}</small>
          </h1>
          <Tags tags={face.tags} />
          {face.description && <p>{face.description}</p>}
          <Maker offer={offer} />
        </div>
        <footer className={styles.footer}>
          <Deal offer={offer} />
        </footer>
      </div>
    </BottomSheet>
  );
});

/**
 * Until the maker is loaded, and also if that fails, an empty element of the same class stands
 * here and the rest of the sheet works without it. Being its own observer, only this part redraws
 * when the maker arrives.
 */
const Maker = observer(({ offer }: { offer: FaceOffer }) => {
  const { value: maker } = offer.maker;
  if (!maker) return <div className={styles.maker} />;
  return (
    <button type="button" className={styles.maker} onClick={() => openPersonPage(maker)}>
      <CustomAvatar url={maker.avatarUrl} name={maker.name} size={32} />
      <UsernameText name={maker.name} />
      <Icon name="chevronRight" size={16} />
    </button>
  );
});

/**
 * The tie decides the action: one's own face can be edited, a new one put into the cart, and one
 * in the cart leads there. A public face at price 0 with the tie "new" is marked as free and still
 * goes through the cart. A private face has a note in place of the price, and its owner can still
 * edit it.
 */
const Deal = observer(({ offer }: { offer: FaceOffer }) => {
  const { price, isPublic } = offer.face;
  // Leaves early, since a bought face needs neither price nor button, only a word on where to use
  // it.
  if (offer.tie === "bought")
    return (
      <>
        <strong>已拥有</strong>
        <p>在剧本后期制作的“关联人脸”中选用</p>
      </>
    );
  return (
    <>
      {isPublic ? <strong data-free={price === 0}>{priceText(price)}</strong> : <p>仅自己可见</p>}
      {offer.tie === "own" && <GradientButton onClick={() => offer.edit()}>编辑</GradientButton>}
      {offer.tie === "new" && (
        <GradientButton onClick={() => offer.addToCart()}>加入购物车</GradientButton>
      )}
      {offer.tie === "inCart" && (
        <button type="button" className={styles.inCart} onClick={() => offer.openCart()}>
          <Icon name="cart" size={18} />
          已在购物车
        </button>
      )}
    </>
  );
});
