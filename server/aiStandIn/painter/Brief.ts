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

/** What a text asks for; what it leaves open is up to the dice. */
export interface Brief {
  readonly words: string;
  readonly place: PlaceName;
  readonly figures: readonly FigureKind[];
  readonly season: Season;
  readonly hour: Hour;
  readonly weather: Weather;
  readonly style: StyleName | undefined;
  /** How large whoever is in the picture stands in it; 1 is a whole figure in its surroundings. */
  readonly closeness: number;
}
