import { observer } from "mobx-react-lite";
import { Icon } from "../../../ui/Icon";
import { AgreementLink } from "../../../ui/PrivacyAgreementDialog";
import type { LoginController } from "../LoginController";
import styles from "./AgreementSection.module.css";

export const AgreementSection = observer(({ controller }: { controller: LoginController }) => (
  <div className={styles.section}>
    <label className={styles.circle}>
      <input
        type="checkbox"
        aria-label="同意用户协议和隐私政策"
        checked={controller.agreeToProtocol}
        onChange={controller.toggleAgreeToProtocol}
      />
      <Icon name="check" size={14} />
    </label>
    <p>
      我已阅读并同意
      <AgreementLink to="/user_agreement">《用户协议》</AgreementLink>和
      <span className={styles.unbroken}>
        <AgreementLink to="/privacy_policy">《隐私政策》</AgreementLink>,
      </span>
      未注册的手机号将自动创建账号
    </p>
  </div>
));
