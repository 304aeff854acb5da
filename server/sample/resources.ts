import { DIVISIONS } from "../people/divisions";

/** A picture from `media/pictures/`. */
export const pictureUrl = (name: string): string => `/media/pictures/${name}.webp`;

/** A video from `media/films/`, and its cover. */
export const filmUrl = (name: string): string => `/media/films/${name}.mp4`;
export const filmCoverUrl = (name: string): string => `/media/films/${name}.webp`;

/** A picture from `media/covers/`, made for lists: its lettering lies inside what a card shows. */
export const cardCoverUrl = (name: string): string => `/media/covers/${name}.webp`;

export const playlistUrl = (name: string): string => `/media/films/${name}/index.m3u8`;

export interface Place {
  readonly adcode: string;
  readonly province: string;
}

const places = new Map<string, Place>(
  DIVISIONS.flatMap(({ name: province, children }) =>
    children.map(({ name, adcode }) => [name, { adcode, province }] as const),
  ),
);

export function placeNamed(city: string): Place {
  const place = places.get(city);
  if (!place) throw new Error(`No city is called ${city}`);
  return place;
}
