/*
 * Picks from a script's data what its market page previews, and puts default names where a
 * character's name or the episode's title is missing.
 */
import type { ScriptMarketDetail } from "../../../api/scriptMarket";
import { RecordReader } from "../../../kernel/RecordReader";

/**
 * Without scriptData, hasText is false, which hides the episode section. With data but no
 * first_episode, the section stays and firstEpisode is undefined.
 */
export function readPreview(scriptData: ScriptMarketDetail["scriptData"]) {
  const data = new RecordReader(scriptData);
  return {
    hasText: scriptData !== undefined,
    characters: data.list("characters", readCharacter),
    firstEpisode: data.value("first_episode")
      ? readEpisode(data.inner("first_episode"))
      : undefined,
  };
}

const readCharacter = (record: RecordReader) => ({
  name: record.filledText("name") ?? "未知角色",
  role: record.text("role"),
  description: record.text("description"),
  tags: record.texts("tags"),
});

const readEpisode = (record: RecordReader) => ({
  title: record.filledText("title") ?? "第一集",
  sceneCount: record.integer("scene_count"),
  preview: record.text("preview"),
});

export type MarketCharacter = ReturnType<typeof readCharacter>;
export type FirstEpisode = ReturnType<typeof readEpisode>;
