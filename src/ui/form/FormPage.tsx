/*
 * Lays out a form as a title bar, a scrolling column and a footer. While the keyboard has a
 * height, the footer gives way to `tools` and to a spacer of that height, which keeps them above
 * the keyboard.
 */
import type { ReactNode } from "react";
import { useKeyboardHeight } from "../../platform/useKeyboardHeight";
import { DefaultGradientBackground } from "../DefaultGradientBackground";
import { TitleBar } from "../TitleBar";
import { FormFooter } from "./FormFooter";
import styles from "./FormPage.module.css";

interface Props {
  title: ReactNode;
  actions?: ReactNode;
  isWarm?: boolean;
  /**
   * Makes the fields inert, while the title bar and the footer still react.
   */
  isLocked?: boolean;
  children: ReactNode;
  footer: ReactNode;
  /** Buttons that show above the keyboard. The footer is hidden while the keyboard is open. */
  tools?: ReactNode;
}

export function FormPage(props: Props) {
  const { title, actions, isWarm, isLocked, children, footer, tools } = props;
  const keyboardHeight = useKeyboardHeight();
  // The two grounds are different components, so a change of `isWarm` on an open page would mount
  // everything inside anew and lose its state.
  const Ground = isWarm ? DefaultGradientBackground : PlainGround;
  return (
    <Ground>
      <TitleBar title={title}>{actions}</TitleBar>
      <div className={styles.scroller} inert={isLocked}>
        <div className={styles.column}>{children}</div>
      </div>
      {keyboardHeight === 0 ? (
        <FormFooter>{footer}</FormFooter>
      ) : (
        <div className={styles.keyboard}>
          {tools && <div className={styles.tools}>{tools}</div>}
          <div style={{ height: keyboardHeight }} />
        </div>
      )}
    </Ground>
  );
}

const PlainGround = ({ children }: { children: ReactNode }) => (
  <main className={styles.ground}>{children}</main>
);
