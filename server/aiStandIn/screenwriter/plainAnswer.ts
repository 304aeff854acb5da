type Written = Readonly<Record<string, unknown>>;

const listOf = (value: unknown) => (Array.isArray(value) ? value : []) as Written[];

/** Leaves out what other servers don't send, such as the ids of scenes, and renames some fields. */
export function plainAnswer(payload: unknown): unknown {
  const { script, modified_script, ...rest } = payload as Readonly<Record<string, Written>>;
  return {
    ...rest,
    script: script && plainScript(script),
    modified_script: modified_script && plainScript(modified_script),
  };
}

const plainScript = ({ title, episodes }: Written) => ({
  title,
  episodes: listOf(episodes).map((episode) => ({
    episode_number: episode.episode_number,
    title: episode.title,
    summary: episode.summary,
    scenes: listOf(episode.scenes).map(plainScene),
  })),
});

/** Fields may have the app's names or the API's. */
const plainScene = (scene: Written) => ({
  scene_number: scene.scene_number ?? scene.sceneNumber,
  location: scene.location,
  time: scene.time_of_day ?? scene.timeOfDay,
  action: scene.description,
  dialogues: listOf(scene.dialogues).map((line) => ({
    character: line.character_name ?? line.characterName,
    line: line.content,
    emotion: line.emotion,
    action: line.action,
  })),
});
