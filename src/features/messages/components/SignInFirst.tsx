import { session } from "../../../api/Session";
import styles from "./SignInFirst.module.css";

/** In place of what only members have. */
export const SignInFirst = () => (
  <button type="button" className={styles.signIn} onClick={() => session.requireLogin()}>
    请先登录
  </button>
);
