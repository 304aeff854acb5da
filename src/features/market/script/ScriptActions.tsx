/*
 * Chooses the buttons at the foot of a script's page by what ties the person to the script. The
 * author can delete or import it, a buyer can import it, and anybody else is led to the cart. The
 * clicks go to the ScriptDetailController, whose changed state then brings up the next buttons.
 */
import { observer } from "mobx-react-lite";
import type { ScriptMarketItem } from "../../../api/scriptMarket";
import { FormFooter } from "../../../ui/form/FormFooter";
import { priceText } from "../../../ui/format/priceText";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import styles from "./ScriptActions.module.css";
import type { ScriptDetailController } from "./ScriptDetailController";

interface Props {
  detail: ScriptDetailController;
  script: ScriptMarketItem;
}

export const ScriptActions = observer(({ detail, script }: Props) => (
  <FormFooter>{actionsFor(detail, script)}</FormFooter>
));

/**
 * A plain function called while ScriptActions renders, so MobX tracks its read of detail.tie for
 * that observer.
 */
function actionsFor(detail: ScriptDetailController, script: ScriptMarketItem) {
  const isFree = script.price === 0;
  switch (detail.tie) {
    case "own":
      return (
        <>
          <button type="button" className={styles.delete} onClick={() => detail.delete(script)}>
            <Icon name="delete" size={20} />
            删除剧本
          </button>
          <ImportButton detail={detail} script={script} label="导入剧本" />
        </>
      );
    case "bought":
      return <ImportButton detail={detail} script={script} label="导入我的剧本库" />;
    case "inCart":
      // This button takes the place of the one for "new". The key makes React mount a fresh button
      // instead of turning the clicked one into it.
      return (
        <GradientButton key="cart" onClick={() => detail.openCart()}>
          {isFree ? "去购物车免费领取" : "去购物车结算"}
        </GradientButton>
      );
    case "new":
      return (
        <GradientButton
          className={isFree ? styles.free : undefined}
          onClick={() => detail.addToCart(script)}
        >
          {isFree ? "免费获取" : `立即购买 ${priceText(script.price)}`}
        </GradientButton>
      );
  }
}

/**
 * After an import, the same place offers to open the copy, which keeps the person from importing
 * again by habit. importedId belongs to this visit, so a newly opened page offers the import
 * again.
 */
const ImportButton = observer(({ detail, script, label }: Props & { label: string }) =>
  detail.importedId ? (
    <GradientButton onClick={() => detail.openImported()}>打开剧本</GradientButton>
  ) : (
    <GradientButton onClick={() => detail.import(script)}>
      <Icon name="download" size={20} />
      {label}
    </GradientButton>
  ),
);
