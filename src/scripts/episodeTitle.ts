/** The title of an episode that nobody has named yet. */
export const numberedTitle = (episodeNumber: number): string => `第${episodeNumber}集`;

export const isNumberedTitle = (title: string): boolean => /^第\d+集$/.test(title);
