/*
 * Shows the panel for choosing a city over the feeds while `feed.isCityPanelOpen` is set. The
 * province being browsed is kept here, above the panel, so it outlasts a close by tapping the
 * scrim.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { HomeDivisionCity } from "../../../api/divisions";
import { cityLabel } from "../../../posts/places/cityLabel";
import { lazyPage } from "../../../ui/lazyPage";
import type { WaterfallController } from "../WaterfallController";
import styles from "./CityPicker.module.css";

const SameCityDivisionPanel = lazyPage(() => import("../../../posts/places/SameCityDivisionPanel"));

export const CityPicker = observer(({ feed }: { feed: WaterfallController }) => {
  const [province, setProvince] = useState<string>();
  if (!feed.isCityPanelOpen) return null;

  // Forgets the province and closes the panel first, then applies the city. Choosing the current
  // city only closes the panel, because the feed ignores the same adcode.
  function select({ adcode, name }: HomeDivisionCity) {
    setProvince(undefined);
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
        <SameCityDivisionPanel
          selectedAdcode={feed.city.adcode}
          province={province}
          onProvince={setProvince}
          onSelect={select}
        />
      </div>
    </div>
  );
});
