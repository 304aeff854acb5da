interface Connection {
  type?: string;
  effectiveType?: string;
  saveData?: boolean;
}

const connection = () => (navigator as Navigator & { connection?: Connection }).connection;

/** As "wifi" or, where the browser tells only the speed, as "4g". */
export function networkType(): string | undefined {
  const { type, effectiveType } = connection() ?? {};
  return type ?? effectiveType;
}

/** Whether the person wants only what they asked for to be loaded. */
export const savesData = () => connection()?.saveData ?? false;
