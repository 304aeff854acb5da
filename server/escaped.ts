const SIGNS: Record<string, string> = { "&": "&amp;", "<": "&lt;", ">": "&gt;" };

/** Text as it may stand between two tags. */
export const escaped = (text: string) => text.replace(/[&<>]/g, (sign) => SIGNS[sign]!);
