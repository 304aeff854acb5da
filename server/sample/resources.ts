import { DIVISIONS } from "../people/divisions";

export const pictureUrl = (name: string): string => `/media/pictures/${name}.webp`;

export const filmUrl = (name: string): string => `/media/films/${name}.mp4`;
export const filmCoverUrl = (name: string): string => `/media/films/${name}.webp`;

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
