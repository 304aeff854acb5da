import { observer } from "mobx-react-lite";
import { type ReactNode, useState } from "react";
import { haptics } from "../../../platform/haptics";
import { HeartIcon } from "../../marks/HeartIcon";
import type { PostOnShow } from "../../PostOnShow";
import { PostShareSheet } from "../../share/PostShareSheet";
import { StarIcon } from "../../marks/StarIcon";
import { formatThousands } from "../../../ui/format/formatThousands";
import { Icon } from "../../../ui/Icon";
import styles from "./ActionBar.module.css";

interface Props {
  shown: PostOnShow;
  onComments: () => void;
}

/** What one can do with a post, each with how many did. */
export const ActionBar = observer(({ shown, onComments }: Props) => {
  const { post, isLiked, likeCount, isFavorited, favoriteCount, commentCount } = shown;
  return (
    <footer className={styles.bar}>
      <Action
        label="分享"
        count={post.shareCount}
        icon={<Icon name="share" size={20} />}
        onTap={() => void PostShareSheet.show(post)}
      />
      <Action
        label="赞"
        count={likeCount}
        icon={<HeartIcon isFilled={isLiked} />}
        isOn={isLiked}
        onTap={() => void shown.toggleLike()}
      />
      <Action
        label="评论"
        count={commentCount}
        icon={<Icon name="chat" size={20} />}
        onTap={onComments}
      />
      <Action
        label="收藏"
        count={favoriteCount}
        icon={<StarIcon isFilled={isFavorited} />}
        isOn={isFavorited}
        onTap={() => void shown.toggleFavorite()}
      />
    </footer>
  );
});

interface ActionProps {
  label: string;
  count: number;
  icon: ReactNode;
  /** For a mark that can be taken back. */
  isOn?: boolean;
  onTap: () => void;
}

function Action({ label, count, icon, isOn, onTap }: ActionProps) {
  const [wasTapped, setTapped] = useState(false);

  function tap() {
    haptics.light();
    setTapped(true);
    onTap();
  }
  return (
    <button
      type="button"
      aria-label={`${label} ${count}`}
      aria-pressed={isOn}
      data-beats={wasTapped && isOn}
      onClick={tap}
    >
      {icon}
      {formatThousands(count)}
    </button>
  );
}
