const SIGNS: Record<string, string> = { "&": "&amp;", "<": "&lt;", ">": "&gt;" };

/** Escapes text for the content of an HTML or XML element. */
export const escaped = (text: string) => text.replace(/[&<>]/g, (sign) => SIGNS[sign]!);
