import logo from "../../../ui/assets/logo-mark.svg";
import styles from "./AuthLogo.module.css";

export function AuthLogo() {
  return (
    <div className={styles.halo}>
      <img className={styles.mark} src={logo} alt="" />
    </div>
  );
}
