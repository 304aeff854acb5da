import type { ReactNode } from "react";
import { useKeyboardHeight } from "../../platform/useKeyboardHeight";
import { DefaultGradientBackground } from "../DefaultGradientBackground";
import { TitleBar } from "../TitleBar";
import { FormFooter } from "./FormFooter";
import styles from "./FormPage.module.css";

interface Props {
  title: ReactNode;
  /** Buttons in the title bar. */
  actions?: ReactNode;
  /** Uses the background that has a warm colour at the top. */
  isWarm?: boolean;
  /** Disables the form, for instance while it is being sent. */
  isLocked?: boolean;
  children: ReactNode;
  /** The main button, and others beside it. */
  footer: ReactNode;
  /** Buttons that show above the keyboard. The footer is hidden while the keyboard is open. */
  tools?: ReactNode;
}

/** A page with a form, which scrolls between the title bar and the main button. */
export function FormPage(props: Props) {
  const { title, actions, isWarm, isLocked, children, footer, tools } = props;
  const keyboardHeight = useKeyboardHeight();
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
