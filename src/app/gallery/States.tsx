/*
 * Shows the views for empty, failed and loading content, along with tags and selection badges. All
 * are drawn from fixed props except Tiles, which holds the chosen tile in its own state.
 */
import { useState } from "react";
import { CircleSelectionBadge } from "../../ui/CircleSelectionBadge";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { LoadingCard } from "../../ui/LoadingCard";
import { LoadFailed, NoData } from "../../ui/NoData";
import { Spinner } from "../../ui/Spinner";
import { Tag } from "../../ui/Tag";
import type { GalleryGroup } from "./GalleryGroup";
import styles from "./States.module.css";

export const States: GalleryGroup = {
  title: "状态",
  specimens: {
    没有内容: () => <NoData />,
    没有结果: () => <NoData picture="unfound" text="没有找到相关内容" />,
    // Retrying only shows a toast, so the failed view stays in place.
    加载失败: () => <LoadFailed onRetry={() => CustomSnackBar.showCenterToast("正在重试")} />,
    加载卡片: () => (
      <div className={styles.photo}>
        <LoadingCard message="正在清除..." />
      </div>
    ),
    // The middle spinner has no size and shows the component's default between 16 and 36.
    转圈: () => (
      <div className={styles.row}>
        <Spinner size={16} />
        <Spinner />
        <Spinner size={36} />
      </div>
    ),
    // The first tag has no color and shows the default look.
    标签: () => (
      <div className={styles.row}>
        <Tag>已下架</Tag>
        <Tag color="#2e8b57">已授权</Tag>
        <Tag color="#c26a00">已拒绝</Tag>
        <Tag color="#2c6fd1">部分授权</Tag>
      </div>
    ),
    "选择标记（点按试试）": Tiles,
  },
};

/**
 * One number holds the choice, so exactly one tile is selected at a time, and tapping the selected
 * tile leaves it selected. Tiles count from 0, but their spoken labels from 1.
 */
function Tiles() {
  const [chosen, setChosen] = useState(0);
  return (
    <div className={styles.row}>
      {[0, 1, 2].map((tile) => (
        <button
          key={tile}
          type="button"
          className={styles.tile}
          aria-label={`图片 ${tile + 1}`}
          aria-pressed={tile === chosen}
          onClick={() => setChosen(tile)}
        >
          <CircleSelectionBadge selected={tile === chosen} />
        </button>
      ))}
    </div>
  );
}
