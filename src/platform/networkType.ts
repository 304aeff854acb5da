interface Connection {
  type?: string;
  effectiveType?: string;
  saveData?: boolean;
}

const connection = () => (navigator as Navigator & { connection?: Connection }).connection;

/** The kind of network, such as "wifi", or its speed, such as "4g", if the browser tells only that. */
export function networkType(): string | undefined {
  const { type, effectiveType } = connection() ?? {};
  return type ?? effectiveType;
}

export const savesData = () => connection()?.saveData ?? false;
