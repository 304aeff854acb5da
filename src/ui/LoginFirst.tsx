/*
 * Shows a text and a button that starts the login through `session`.
 */
import { session } from "../api/Session";
import { GradientButton } from "./GradientButton";
import { NoData } from "./NoData";

export const LoginFirst = ({ text }: { text: string }) => (
  <NoData text={text}>
    <GradientButton onClick={() => void session.login()}>登录</GradientButton>
  </NoData>
);
