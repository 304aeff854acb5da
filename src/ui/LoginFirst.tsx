import { session } from "../api/Session";
import { GradientButton } from "./GradientButton";
import { NoData } from "./NoData";

/** Asks the user to log in, in place of content that needs an account. */
export const LoginFirst = ({ text }: { text: string }) => (
  <NoData text={text}>
    <GradientButton onClick={() => void session.login()}>登录</GradientButton>
  </NoData>
);
