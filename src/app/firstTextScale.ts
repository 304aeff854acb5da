import { preferenceStore } from "../platform/preferenceStore";

const KEY = "text_scale";

/** The person's text size, for what shows before the settings can be read. */
export const firstTextScale = {
  keep: (textScale: number) => preferenceStore.set(KEY, textScale),

  apply(): number {
    const textScale = Number(preferenceStore.getText(KEY) ?? 1);
    document.documentElement.style.setProperty("--text-scale", String(textScale));
    return textScale;
  },
};
