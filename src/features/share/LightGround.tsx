/*
 * Wraps the default gradient background in an element with the light class, as common ground for
 * the views of this folder.
 */
import type { ReactNode } from "react";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import styles from "./LightGround.module.css";

export const LightGround = ({ children }: { children: ReactNode }) => (
  <div className={styles.light}>
    <DefaultGradientBackground>{children}</DefaultGradientBackground>
  </div>
);
