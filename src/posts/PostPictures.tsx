/*
 * Shows a post's pictures full screen, as an overlay above the page that opened it, with the
 * author on top and, for a published post, its marks below. The index is kept here and feeds both
 * the gallery and the counter, while `onTurn` lets the opener follow along. Going to the comments
 * closes the overlay first and then hands over to the page through `onComments`.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { CustomAvatar } from "../media/CustomAvatar";
import { FullscreenGallery } from "../media/FullscreenGallery";
import type { GalleryMotions } from "../media/ZoomablePicture";
import { ownProfile } from "../services/ownProfile";
import { CloseButton } from "../ui/CloseButton";
import { UsernameText } from "../ui/UsernameText";
import { FollowButton } from "./people/FollowButton";
import { openPersonPage } from "./people/openPersonPage";
import { PostMarks } from "./marks/PostMarks";
import { isPublished } from "./Post";
import type { PostOnShow } from "./PostOnShow";
import { TRY_LATER } from "./tellFailure";
import styles from "./PostPictures.module.css";

interface Props {
  shown: PostOnShow;
  urls: readonly string[];
  /**
   * Zero-based, and read at the first render only: 0 with nine pictures shows as 1/9.
   */
  start: number;
  /** Finds the thumbnail of a picture on the page below. */
  tileAt: (index: number) => HTMLImageElement | null | undefined;
  onTurn?: (index: number) => void;
  /**
   * Gets true from the button for writing and false from the comment mark, a frame after this
   * overlay was removed.
   */
  onComments: (isWriting: boolean) => void;
}

export function openPostPictures(props: Props): void {
  void pages.openOverlay(<PostPictures {...props} />);
}

const PostPictures = observer((props: Props) => {
  const { shown, urls, start, tileAt, onTurn, onComments } = props;
  const page = usePage();
  // The initializer runs once, so the gallery gets the same map at each render; a map made in the
  // render itself would be empty every time.
  const [motions] = useState<GalleryMotions>(() => new Map());
  const [index, setIndex] = useState(start);
  const { userId, author } = ownProfile.signed(shown.post);

  function turn(next: number) {
    setIndex(next);
    onTurn?.(next);
  }

  function leaveFor(isWriting: boolean) {
    pages.remove(page);
    // Waits a frame, since the page below can't take the focus while this one is on top.
    requestAnimationFrame(() => onComments(isWriting));
  }

  const bars = (
    <div className={styles.bars}>
      <header className={styles.top}>
        <CloseButton />
        <button type="button" className={styles.author} onClick={() => openPersonPage(author)}>
          <CustomAvatar url={author.avatarUrl} name={author.name} size={30} />
          <UsernameText name={author.name} />
        </button>
        <FollowButton userId={userId} name={author.name} failureText={TRY_LATER} isFilled />
        <span className={styles.count}>
          {index + 1}/{urls.length}
        </span>
      </header>
      {isPublished(shown.post) && (
        <footer className={styles.bottom}>
          <button type="button" className={styles.write} onClick={() => leaveFor(true)}>
            说点什么...
          </button>
          <PostMarks post={shown} onComments={() => leaveFor(false)} />
        </footer>
      )}
    </div>
  );

  return (
    <FullscreenGallery
      pictures={urls.map((source) => ({ source }))}
      index={index}
      onTurn={turn}
      tileAt={tileAt}
      motions={motions}
      closingTaps={1}
      bars={bars}
    />
  );
});
