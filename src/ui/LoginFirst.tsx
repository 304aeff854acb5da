import { session } from "../api/Session";
import { GradientButton } from "./GradientButton";
import { NoData } from "./NoData";

/** In place of what only members have. */
export const LoginFirst = ({ text }: { text: string }) => (
  <NoData text={text}>
    <GradientButton onClick={() => void session.login()}>登录</GradientButton>
  </NoData>
);
