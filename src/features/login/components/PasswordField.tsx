import { type ComponentProps, useState } from "react";
import { Icon } from "../../../ui/Icon";
import { TextField } from "../../../ui/form/TextField";
import styles from "./PasswordField.module.css";

interface Props extends ComponentProps<typeof TextField> {
  autoComplete: "current-password" | "new-password";
}

export function PasswordField(props: Props) {
  const [isHidden, setHidden] = useState(true);

  return (
    <TextField
      {...props}
      type={isHidden ? "password" : "text"}
      autoCapitalize="none"
      spellCheck={false}
    >
      <button
        type="button"
        className={styles.eye}
        aria-label={isHidden ? "显示密码" : "隐藏密码"}
        onClick={() => setHidden(!isHidden)}
      >
        <Icon name={isHidden ? "eyeOff" : "eye"} size={22} />
      </button>
    </TextField>
  );
}
