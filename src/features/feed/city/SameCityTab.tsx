/*
 * Shows the posts of the chosen city in the waterfall grid and tells the cards which place they
 * are in for analytics.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useMemo } from "react";
import { divisions } from "../../../posts/places/Divisions";
import { type CardPlace, tabHomeCity } from "../../../services/analytics/PostCardAnalytics";
import { NoData } from "../../../ui/NoData";
import { WaterfallGrid } from "../../../posts/grid/WaterfallGrid";
import type { WaterfallController } from "../WaterfallController";

const EMPTY = <NoData text="暂无内容">快去其他地方看看吧～</NoData>;

export const SameCityTab = observer(({ feed }: { feed: WaterfallController }) => {
  const { adcode, name: cityName } = feed.city;
  // Keeps the same object between renders until the city changes, so the grid doesn't get a new
  // `place` each time.
  const place = useMemo<CardPlace>(
    () => ({ position: tabHomeCity(adcode), cityName }),
    [adcode, cityName],
  );
  // Loads the cities ahead for `CityPicker`.
  useEffect(() => void divisions.load(), []);

  return <WaterfallGrid list={feed.sameCity} place={place} empty={EMPTY} />;
});
