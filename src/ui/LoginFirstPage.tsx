import { DefaultGradientBackground } from "./DefaultGradientBackground";
import { LoginFirst } from "./LoginFirst";
import { TitleBar } from "./TitleBar";

/** What guests see of a page that needs an account. */
export const LoginFirstPage = ({ title, text }: { title: string; text: string }) => (
  <DefaultGradientBackground>
    <TitleBar title={title} />
    <LoginFirst text={text} />
  </DefaultGradientBackground>
);
