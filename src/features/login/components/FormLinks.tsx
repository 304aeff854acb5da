import type { LoginFormMode, LoginController } from "../LoginController";
import styles from "./FormLinks.module.css";

interface Props {
  controller: LoginController;
  otherLogin: { label: string; mode: LoginFormMode };
}

export function FormLinks({ controller, otherLogin }: Props) {
  return (
    <nav className={styles.links}>
      <button type="button" onClick={() => controller.setMode(otherLogin.mode)}>
        {otherLogin.label}
      </button>
      <span aria-hidden>|</span>
      <button type="button" onClick={() => controller.setMode("register")}>
        创建账号
      </button>
    </nav>
  );
}
