/*
 * Lays out a legal text under a title bar, with a draft notice above the text. The agreement pages
 * supply title and text, and `isWarm` switches both the background and the style of the section.
 */
import type { ReactNode } from "react";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { DraftNotice } from "../../ui/DraftNotice";
import { type RuleNode, RuleNodeView } from "../../ui/RuleNodeView";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AgreementPage.module.css";

interface Props {
  title: string;
  text: readonly RuleNode[];
  isWarm?: boolean;
}

export function AgreementPage({ title, text, isWarm }: Props) {
  // The capital letter matters: JSX would take a lowercase name for an HTML element.
  const Ground = isWarm ? DefaultGradientBackground : PlainGround;
  return (
    <Ground>
      <TitleBar title={title} />
      <div className={styles.scroller}>
        <section className={isWarm ? styles.warm : styles.card}>
          <DraftNotice />
          <RuleNodeView nodes={text} />
        </section>
      </div>
    </Ground>
  );
}

const PlainGround = ({ children }: { children: ReactNode }) => (
  <main className={styles.ground}>{children}</main>
);
