/** Yuan as price tags write them: 149, 9.9, 0.50. */
export const formatPrice = (yuan: number): string => (yuan < 1 ? yuan.toFixed(2) : String(yuan));
