/*
 * Reads the setting at each render and draws the component anew when the watcher reports a change.
 */
import { useSyncExternalStore } from "react";
import { GStorage } from "../../storage/GStorage";
import { readSetting } from "../../storage/settings";

/**
 * Kept outside the hook, so that React doesn't subscribe again at each render.
 */
const watch = (changed: () => void) => GStorage.setting.watch("textScale", changed);
const read = () => readSetting("textScale");

export const useTextScale = () => useSyncExternalStore(watch, read);
