/*
 * Draws a shared post as the first screen before the rest of the app takes over. The post is
 * fetched, its view built and fitted, and the result handed to `firstScreen`, which is given a
 * limit of four seconds for all of it.
 */
import { FirstStage } from "../features/share/FirstStage";
import { fitInto } from "../features/share/fitInto";
import { ShareView } from "../features/share/ShareView";
import { pictureOf } from "../features/share/pictureOf";
import { imageAddress } from "../media/imageAddress";
import { partOfScreen, square } from "../media/ShownSize";
import { prefetchPost } from "../posts/calls/prefetchedPost";
import { isVideo } from "../posts/Post";
import type { SharedPost } from "../posts/share/sharedPost";
import { drawView } from "../ui/drawView";
import { firstScreen } from "./firstScreen";

/**
 * How long the app's code waits for the post's picture, so that the picture loads first on a slow connection.
 */
const PATIENCE_MS = 4000;

export async function showSharedPost(shared: SharedPost): Promise<void> {
  await firstScreen.wait(draw(shared), PATIENCE_MS);
}

async function draw({ kind, id }: SharedPost): Promise<void> {
  const post = await prefetchPost(id);
  // Nothing is drawn if the post is missing or its kind differs from the shared one, as when
  // `kind` is "video" but the post holds pictures.
  if (!post || isVideo(post) !== (kind === "video")) return;
  const { avatarUrl } = post.author;
  const avatar = avatarUrl && <img src={imageAddress(avatarUrl, square(40))} alt="" />;
  const stage = (
    <FirstStage kind={kind} url={imageAddress(pictureOf(post), partOfScreen(1)) ?? ""} />
  );
  const view = drawView(<ShareView {...{ kind, post, stage, avatar }} />);
  // Comes before `show`, so that the listener is in place while the picture loads.
  fitVideo(view.querySelector<HTMLImageElement>("[data-fit]"));
  await firstScreen.show(view);
}

function fitVideo(picture: HTMLImageElement | null): void {
  picture?.addEventListener("load", () => {
    const screen = { width: innerWidth, height: innerHeight };
    // The natural size is known only after loading. A picture of 1080 by 1920 gives a ratio of
    // 0.5625, which is fitted to the window's size at that moment.
    picture.dataset.fit = fitInto(screen, picture.naturalWidth / picture.naturalHeight);
  });
}
