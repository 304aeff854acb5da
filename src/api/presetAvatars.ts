const PRESETS = 12;

/** The pictures that a new account may start with. */
export const presetAvatars = {
  imageUrls: Array.from(
    { length: PRESETS },
    (_, index) => `/media/art/person-${index + 1}.svg?w=240&h=240`,
  ),

  pickOne(): string {
    return presetAvatars.imageUrls[Math.floor(Math.random() * PRESETS)]!;
  },
};
