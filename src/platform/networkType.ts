interface Connection {
  type?: string;
  effectiveType?: string;
}

/** As "wifi" or, where the browser tells only the speed, as "4g". */
export function networkType(): string | undefined {
  const { connection } = navigator as Navigator & { connection?: Connection };
  return connection?.type ?? connection?.effectiveType;
}
