/** For an episode that nobody has named yet. */
export const titleFor = (episodeNumber: number): string => `第${episodeNumber}集`;

/** Whether a title says no more than a number. */
export const onlyCounts = (title: string): boolean => /^第\d+集$/.test(title);
