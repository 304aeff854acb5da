/*
 * Shows three videos in turn on a mocked player core and asks the test server how many of them
 * counted for the accepted task. A video's progress ends when the next one is shown or when the
 * list is left, so the count is checked at both moments.
 */
import { makeAutoObservable } from "mobx";
import { expect, it, vi } from "vitest";
import { acceptDailyTask, getDailyTasks } from "../../api/dailyTasks";
import { useTestServer } from "../../api/testServer";
import { getCirclePosts } from "../calls/works";
import { isVideo } from "../Post";
import { CirclePlayer } from "./CirclePlayer";

vi.mock("../../player/PlayerCore", () => ({
  PlayerCore: class {
    video = {};
    position = 0;
    duration = 60;
    constructor() {
      // Makes `position` observable, so code that reacts to it notices a `seek`.
      makeAutoObservable(this, { video: false });
    }
    open() {}
    play() {}
    pause() {}
    setMuted() {}
    seek(position: number) {
      this.position = position;
    }
  },
}));

const server = useTestServer();

it("counts the videos that somebody has watched for the task of the day", async () => {
  await server.signIn(0);
  const { taskType } = await acceptDailyTask(1);
  const progress = async () =>
    (await getDailyTasks()).find((task) => task.taskType === taskType)?.progressCount;
  const { items } = await getCirclePosts("published_at desc", 1);
  const [passed, watched, last] = items.filter(isVideo);

  const player = new CirclePlayer();
  // Has to come before the loop, since `show` starts a video and its progress only after `enter`.
  const leave = player.enter({});
  // Four seconds are too few to count, six are enough.
  for (const [post, seconds] of [
    [passed, 4],
    [watched, 6],
    [last, 6],
  ] as const) {
    player.show(post);
    player.core.seek(seconds);
  }
  // The last video is still on show, so only the second has counted. `leave` ends the last one's
  // progress and brings the count to 2.
  await expect.poll(progress).toBe(1);
  leave();
  await expect.poll(progress).toBe(2);
});
