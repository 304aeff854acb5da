import type { FigureKind } from "./figures/catalogue";
import type { Season } from "./land";
import type { Hour, Weather } from "./light";
import type { StyleName } from "./styles";

export type PlaceName =
  | "lake"
  | "sea"
  | "meadow"
  | "forest"
  | "bamboo"
  | "desert"
  | "clouds"
  | "street"
  | "skyline"
  | "canal"
  | "space"
  | "undersea"
  | "room"
  | "backdrop";

export interface Brief {
  readonly words: string;
  readonly place: PlaceName;
  readonly figures: readonly FigureKind[];
  readonly season: Season;
  readonly hour: Hour;
  readonly weather: Weather;
  readonly style: StyleName | undefined;
  /** 1 for a whole figure in its surroundings, more for a close-up, less for a wide view. */
  readonly closeness: number;
}
