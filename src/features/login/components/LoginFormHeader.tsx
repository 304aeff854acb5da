import { observer } from "mobx-react-lite";
import { Icon } from "../../../ui/Icon";
import type { LoginController } from "../LoginController";
import { AuthLogo } from "./AuthLogo";
import styles from "./LoginFormHeader.module.css";
import { PhoneField } from "./PhoneField";

export const LoginFormHeader = observer(({ controller }: { controller: LoginController }) => (
  <>
    <AuthLogo />
    <h1 className={styles.greeting}>Hi~欢迎登录</h1>
    <PhoneField
      controller={controller}
      suffixIcon={
        controller.phone && (
          <button
            type="button"
            className={styles.clear}
            aria-label="清空"
            onClick={() => controller.setPhone("")}
          >
            <Icon name="clear" size={24} />
          </button>
        )
      }
    />
  </>
));
