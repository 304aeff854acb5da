/*
 * Lists the daily tasks with their progress, reward and one button each. The state of a task picks
 * the label and the action: an open one is accepted through the controller, an accepted one leads
 * to the tab where it is done, and a finished one is disabled.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { DailyTaskItem } from "../../../api/dailyTasks";
import { OneAtATime } from "../../../kernel/OneAtATime";
import coin from "../../../services/checkIn/assets/coin.svg";
import { Spinner } from "../../../ui/Spinner";
import type { CheckInCenterController } from "./CheckInCenterController";
import styles from "./rows.module.css";
import { iconOf, stateOf } from "./tasks";

const LABELS = { open: "接取", accepted: "去完成", done: "已完成" };

export const DailyTasksSection = observer(({ center }: { center: CheckInCenterController }) => (
  <section className={styles.card}>
    <h2>每日任务</h2>
    <ul>
      {center.tasks.map((task, index) => (
        <Task key={task.taskType} center={center} task={task} icon={iconOf(task, index)} />
      ))}
    </ul>
  </section>
));

interface TaskProps {
  center: CheckInCenterController;
  task: DailyTaskItem;
  icon: string;
}

/**
 * Progress appears only for tasks with two or more steps: one done of three reads " (1/3)", while
 * a single step shows none.
 */
const Task = observer(({ center, task, icon }: TaskProps) => {
  const { description, targetCount, progressCount, rewardPoints } = task;
  const state = stateOf(task);
  // Each row has its own guard, so accepting one task disables and spins just that button, and the
  // others stay usable.
  const [accepting] = useState(() => new OneAtATime());
  const accept = () => void accepting.run(() => center.accept(task));

  // The button waits for areTasksKnown, because until then the rows are the usual tasks, whose
  // state says nothing about this person.
  return (
    <li>
      <img className={styles.icon} src={icon} alt="" />
      <div>
        <strong>
          {description.title}
          {targetCount >= 2 && ` (${progressCount}/${targetCount})`}
        </strong>
        <small>
          {description.description}
          <span className={styles.reward}>
            <img src={coin} alt="" width={15} height={15} />+{rewardPoints}
          </span>
        </small>
      </div>
      {center.areTasksKnown && (
        <button
          type="button"
          data-state={state}
          disabled={state === "done" || accepting.isBusy}
          onClick={state === "open" ? accept : () => center.goTo(task)}
        >
          {accepting.isBusy ? <Spinner size={16} /> : LABELS[state]}
        </button>
      )}
    </li>
  );
});
