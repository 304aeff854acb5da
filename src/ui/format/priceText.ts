/**
 * Writes 5 as ¥5.00, and zero or less as 免费.
 */
export const priceText = (yuan: number): string => (yuan > 0 ? `¥${yuan.toFixed(2)}` : "免费");
