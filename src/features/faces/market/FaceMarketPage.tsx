/*
 * Arranges search, the button for the newest, category tabs and swipeable grids around one
 * FaceMarketController. Tabs and pager take the same index, derived from selectedCategory, and
 * both report back through select, so neither can run ahead of the other. When a login is wanted,
 * its invitation takes the place of the grids.
 */
import { observer } from "mobx-react-lite";
import { usePageController, useReturn } from "../../../kernel/PageContext";
import { CartButton } from "../../../services/market/CartButton";
import { CreateButton } from "../../../ui/CreateButton";
import { LoginFirst } from "../../../ui/LoginFirst";
import { SearchField } from "../../../ui/SearchField";
import { SwipePager } from "../../../ui/SwipePager";
import { Tabs } from "../../../ui/Tabs";
import { TitleBar } from "../../../ui/TitleBar";
import { FaceGrid } from "./FaceGrid";
import { FaceMarketController } from "./FaceMarketController";
import styles from "./FaceMarketPage.module.css";
import { CATEGORIES } from "./filterFaces";

export const FaceMarketPage = observer(() => {
  const market = usePageController(() => new FaceMarketController());
  // Faces may have changed while another page was open, for example the one for uploading.
  useReturn(() => void market.faces.catchUp());
  // The controller knows the category and not its place, so this line and the next translate both
  // ways. The `!` holds as long as the places come from CATEGORIES, which also makes the tabs and
  // the pages.
  const index = CATEGORIES.indexOf(market.selectedCategory);
  const select = (at: number) => market.selectCategory(CATEGORIES[at]!);

  return (
    <main className={styles.page}>
      <TitleBar title="人脸市场">
        <CartButton />
      </TitleBar>
      <div className={styles.search}>
        <SearchField
          label="搜索人脸"
          waitsForWords
          value={market.searchQuery}
          onChange={(text) => market.search(text)}
        />
        <button
          type="button"
          className={styles.newest}
          aria-pressed={market.selectedFilters.has("最新")}
          onClick={() => market.toggleFilter("最新")}
        >
          最新
        </button>
      </div>
      <Tabs label="人脸分类" titles={CATEGORIES} index={index} onSelect={select} />
      {market.needsLogin ? (
        <LoginFirst text="登录后查看人脸市场" />
      ) : (
        <SwipePager
          index={index}
          onIndexChange={select}
          pages={CATEGORIES.map((category) => ({
            key: category,
            // Each grid gets the category of its own page. With selectedCategory, both pages in
            // view during a swipe would show the same faces.
            build: () => <FaceGrid market={market} category={category} />,
          }))}
        />
      )}
      <CreateButton label="上传人脸" onClick={() => void market.uploadOwn()} />
    </main>
  );
});
