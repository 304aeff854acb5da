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
  /** Begins in the warm colours. */
  isWarm?: boolean;
  /** Nothing can be changed, as while it is being sent. */
  isLocked?: boolean;
  children: ReactNode;
  /** The main button, and what stands beside it. */
  footer: ReactNode;
  /** Stands on the keyboard, where the footer gives way to it. */
  tools?: ReactNode;
}

/** A page to fill in, which scrolls between its title and its main button. */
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
