/** The server gives the balance and the prices of pictures and videos in hundredths of a point. */
const QUOTA_PER_POINT = 100;

export const wholePoints = (quota: number): number => Math.trunc(quota / QUOTA_PER_POINT);
