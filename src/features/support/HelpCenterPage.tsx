/*
 * Shows a fixed list of questions, each of which unfolds its answer when tapped. Every tile keeps
 * its own open state, so several answers can be open at once and opening one doesn't close
 * another.
 */
import { useState } from "react";
import { Icon, type IconName } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./HelpCenterPage.module.css";

interface HelpItem {
  readonly icon: IconName;
  readonly question: string;
  readonly answer: string;
}

/**
 * The question doubles as the React key of its tile, so no two items may share the same question.
 */
const ITEMS: readonly HelpItem[] = [
  {
    icon: "palette",
    question: "如何修改应用主题？",
    answer: "可以在设置页面中找到“外观”部分，点击主题选项进行修改",
  },
  {
    icon: "clean",
    question: "如何清除缓存",
    answer: "在设置页面中，点击“清除缓存”即可完成清理",
  },
  {
    icon: "shield",
    question: "应用数据是否安全",
    answer: "我们采用行业标准加密与权限控制保护数据安全",
  },
  {
    icon: "support",
    question: "如何联系客服",
    answer: "在问题反馈页可长按保存二维码，或复制邮箱与我们联系",
  },
];

export const HelpCenterPage = () => (
  <main className={styles.page}>
    <TitleBar title="帮助中心" />
    <div className={styles.card}>
      {ITEMS.map((item) => (
        <HelpTile key={item.question} {...item} />
      ))}
    </div>
  </main>
);

/**
 * The answer is rendered even while the tile is closed; `aria-expanded` is the only thing here
 * that changes. As the answer lies inside the button, a tap on it closes the tile too.
 */
function HelpTile({ icon, question, answer }: HelpItem) {
  const [isOpen, setOpen] = useState(false);
  return (
    <button
      type="button"
      className={styles.tile}
      aria-expanded={isOpen}
      onClick={() => setOpen(!isOpen)}
    >
      <span className={styles.icon}>
        <Icon name={icon} size={18} />
      </span>
      <span className={styles.question}>{question}</span>
      <span className={styles.arrow}>
        <Icon name="chevronRight" size={18} />
      </span>
      <span className={styles.answer}>
        <span>{answer}</span>
      </span>
    </button>
  );
}
