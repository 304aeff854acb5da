import { beforeEach, expect, it } from "vitest";
import { useTestServer } from "../testServer";
import { CharacterModel } from "./CharacterModel";
import { ChatMessageModel } from "./ChatMessageModel";
import { DialogueModel } from "./DialogueModel";
import { EpisodeModel } from "./EpisodeModel";
import {
  createCharacter,
  createEpisode,
  createProject,
  createScene,
  deleteProject,
  generateProjectCover,
  getFullProject,
  getProject,
  getProjects,
  saveDialogHistory,
  updateEpisode,
  updateProject,
  updateScene,
} from "./projects";
import { SceneModel } from "./SceneModel";
import { ShotModel } from "./ShotModel";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

it("keeps a script, node by node, and gives it back whole", async () => {
  const id = await createProject({ title: "雨夜" });
  const hero = new CharacterModel({ name: "林夏", role: "主角", tags: ["冷静"], faceId: "f1" });
  await createCharacter(id, hero);
  const episode = new EpisodeModel({ episodeNumber: 1, title: "来信", description: "一封信" });
  const episodeId = await createEpisode(id, episode);
  const scene = new SceneModel({
    sceneNumber: 1,
    location: "旧宅",
    timeOfDay: "夜",
    dialogues: [new DialogueModel({ characterName: "林夏", content: "谁？", emotion: "警惕" })],
    shots: [new ShotModel({ shotNumber: 1, shotType: "特写", duration: 3 })],
  });
  const sceneId = await createScene(episodeId, scene);

  await updateProject(id, { genre: "悬疑" });
  await updateEpisode(episode.copyWith({ id: episodeId, title: "十年前的信" }));
  await updateScene(scene.copyWith({ id: sceneId, location: "阁楼" }));
  await saveDialogHistory(id, [new ChatMessageModel({ content: "写一个雨夜", isUser: true })]);
  const coverImageUrl = await generateProjectCover(id, "movie poster");

  await createEpisode(id, new EpisodeModel({ episodeNumber: 2 }));
  const size = { characterCount: 1, episodeCount: 2, sceneCount: 1, emptyEpisodeCount: 1 };
  expect((await getProjects()).items[0]).toMatchObject({ id, coverImageUrl, ...size });

  const { script } = await getFullProject(id);
  expect(script).toMatchObject({
    title: "雨夜",
    genre: "悬疑",
    coverImageUrl,
    characters: [{ name: "林夏", tags: ["冷静"], faceId: "f1", projectId: id }],
    dialogHistory: [{ content: "写一个雨夜", isUser: true }],
  });
  expect(script.episodes).toMatchObject([
    { id: episodeId, title: "十年前的信" },
    { episodeNumber: 2 },
  ]);
  expect(script.episodes[0]?.scenes).toMatchObject([
    {
      id: sceneId,
      location: "阁楼",
      timeOfDay: "夜",
      dialogues: [{ characterName: "林夏", content: "谁？", emotion: "警惕" }],
      shots: [{ shotNumber: 1, shotType: "特写", imageGenerationStatus: "pending" }],
    },
  ]);
});

it("lists the last changed first, until they are deleted", async () => {
  const [older, newer] = [
    await createProject({ title: "一" }),
    await createProject({ title: "二" }),
  ];
  server.pass(1000);
  await updateProject(older, { title: "三" });
  expect((await getProjects()).items.slice(0, 2)).toMatchObject([{ title: "三" }, { id: newer }]);

  await deleteProject(older);
  expect((await getProjects()).items[0]?.id).toBe(newer);
  await expect(getFullProject(older)).rejects.toThrow("剧本不存在");
});

it("shows and gives nothing of a script to others", async () => {
  const id = await createProject({ title: "日记" });
  const episodeId = await createEpisode(id, new EpisodeModel());
  const scene = new SceneModel({ id: await createScene(episodeId, new SceneModel()) });
  await server.signIn(1);
  const tries = [
    getProject(id),
    deleteProject(id),
    createCharacter(id, new CharacterModel({ name: "路人" })),
    updateEpisode(new EpisodeModel({ id: episodeId })),
    createScene(episodeId, scene),
    updateScene(scene),
  ];
  for (const attempt of tries) await expect(attempt).rejects.toMatchObject({ status: 404 });
});

it("creates once, however often the request is repeated", async () => {
  const id = await createProject({ title: "重发" }, "key-1");
  expect(await createProject({ title: "重发" }, "key-1")).toBe(id);
});
