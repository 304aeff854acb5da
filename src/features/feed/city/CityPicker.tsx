import { observer } from "mobx-react-lite";
import type { HomeDivisionCity } from "../../../api/divisions";
import { cityLabel } from "../../../posts/places/cityLabel";
import { lazyPage } from "../../../ui/lazyPage";
import type { WaterfallController } from "../WaterfallController";
import styles from "./CityPicker.module.css";

const SameCityDivisionPanel = lazyPage(() => import("../../../posts/places/SameCityDivisionPanel"));

export const CityPicker = observer(({ feed }: { feed: WaterfallController }) => {
  if (!feed.isCityPanelOpen) return null;

  function select({ adcode, name }: HomeDivisionCity) {
    feed.toggleCityPanel();
    void feed.applySameCitySelection({ adcode, name: cityLabel(name) });
  }

  return (
    <div
      className={styles.scrim}
      role="presentation"
      onClick={({ target, currentTarget }) => target === currentTarget && feed.toggleCityPanel()}
    >
      <div className={styles.sheet} role="dialog" aria-label="选择城市">
        <SameCityDivisionPanel selectedAdcode={feed.city.adcode} onSelect={select} />
      </div>
    </div>
  );
});
