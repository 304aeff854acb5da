/*
 * Offers two sample pages that open on the page stack when tapped: one with a background around an
 * empty state, one with an overlong title.
 */
import { pages } from "../../kernel/PageStack";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { NoData } from "../../ui/NoData";
import { IncompletePage } from "../../ui/IncompletePage";
import { TitleBar } from "../../ui/TitleBar";
import type { GalleryGroup } from "./GalleryGroup";

export const Grounds: GalleryGroup = {
  title: "页面",
  actions: {
    暖色背景: () =>
      pages.openPage(
        <DefaultGradientBackground>
          <TitleBar title="签到规则" />
          <NoData />
        </DefaultGradientBackground>,
      ),
    // The title is long on purpose, to show how the bar copes with it.
    过长的标题: () =>
      pages.openPage(
        <IncompletePage title="一个标题很长很长很长很长很长很长很长的页面" text="一行文字" />,
      ),
  },
};
