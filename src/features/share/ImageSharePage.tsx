/*
 * Shows the pictures of a shared post to a visitor. The page controller loads the post, and until
 * there is one, ShareWaiting shows the progress or the failure. SharedPictures then holds the
 * index of the picture in view; the pager and the counter both read it and both change it through
 * setIndex, which keeps them in step.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { usePageController } from "../../kernel/PageContext";
import { CustomAvatar } from "../../media/CustomAvatar";
import { PicturePager } from "../../media/PicturePager";
import { picturesOf, type Post } from "../../posts/Post";
import { Icon } from "../../ui/Icon";
import styles from "./ImageSharePage.module.css";
import { SharePageController } from "./SharePageController";
import { ShareView } from "./ShareView";
import { ShareWaiting } from "./ShareWaiting";

export const ImageSharePage = observer(({ postId }: { postId: string }) => {
  const page = usePageController(() => new SharePageController("image", postId));
  const { value: post } = page.post;
  // ShareWaiting gets the whole controller, since it also shows the error and offers the retry.
  return post ? (
    <SharedPictures post={post} onOpenApp={() => page.openApp()} />
  ) : (
    <ShareWaiting page={page} text="加载图片中..." />
  );
});

/**
 * Mounted only once the post is there, so its index starts at the first picture of a loaded post.
 * The counter is left out for a single picture, where there is nothing to turn to.
 */
function SharedPictures({ post, onOpenApp }: { post: Post; onOpenApp: () => void }) {
  const [index, setIndex] = useState(0);
  const { author } = post;
  const urls = picturesOf(post);
  return (
    <ShareView
      kind="image"
      post={post}
      onOpenApp={onOpenApp}
      avatar={<CustomAvatar url={author.avatarUrl} name={author.name} size={40} />}
      stage={
        <>
          <PicturePager urls={urls} index={index} onTurn={setIndex} />
          {urls.length > 1 && <Counter index={index} count={urls.length} onTurn={setIndex} />}
        </>
      }
    />
  );
}

interface CounterProps {
  index: number;
  count: number;
  /**
   * Takes the index to go to, not a step.
   */
  onTurn: (index: number) => void;
}

/**
 * The index counts from 0 and the text from 1. With a count of 3, index 0 reads "1 / 3" and
 * disables the first button, and index 2 reads "3 / 3" and disables the second. This keeps the
 * index passed to onTurn between 0 and count - 1.
 */
const Counter = ({ index, count, onTurn }: CounterProps) => (
  <div className={styles.counter}>
    <button
      type="button"
      aria-label="上一张"
      disabled={index === 0}
      onClick={() => onTurn(index - 1)}
    >
      <Icon name="chevronRight" size={18} />
    </button>
    <span>
      {index + 1} / {count}
    </span>
    <button
      type="button"
      aria-label="下一张"
      disabled={index === count - 1}
      onClick={() => onTurn(index + 1)}
    >
      <Icon name="chevronRight" size={18} />
    </button>
  </div>
);
