const PRESETS = 12;

/** The pictures that a new account may start with. */
export const AvatarRandom = {
  imageUrls: Array.from(
    { length: PRESETS },
    (_, index) => `/media/art/person-${index + 1}.svg?w=240&h=240`,
  ),

  pickRandomImage(): string {
    return AvatarRandom.imageUrls[Math.floor(Math.random() * PRESETS)]!;
  },
};
