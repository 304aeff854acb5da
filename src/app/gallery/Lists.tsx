/*
 * Shows rows, tabs, a search field and a login prompt with made-up content. Tabs and search are
 * controlled components, so small wrappers hold their state; the rest are drawn from fixed props.
 */
import { useState } from "react";
import { CardRow } from "../../ui/CardRow";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon } from "../../ui/Icon";
import { ListRow } from "../../ui/ListRow";
import { LoginFirst } from "../../ui/LoginFirst";
import { SearchField } from "../../ui/SearchField";
import { Tabs } from "../../ui/Tabs";
import type { GalleryGroup } from "./GalleryGroup";

/**
 * Shared by the tappable rows, to make a tap visible without leaving the gallery.
 */
const tap = () => CustomSnackBar.showCenterToast("打开");

export const Lists: GalleryGroup = {
  title: "列表",
  specimens: {
    标签栏: Channels,
    搜索框: Search,
    消息行: () => (
      <ListRow
        picture={<Icon name="chat" size={44} />}
        title="苏小满"
        text="到家了到家了"
        time="5分钟前"
        hasUnread
        onTap={tap}
      />
    ),
    // The first row has neither icon nor onTap, the second has both, so the two forms can be
    // compared.
    设置行: () => (
      <>
        <CardRow label="手机号">138****0001</CardRow>
        <CardRow icon={<Icon name="person" />} label="昵称" onTap={tap}>
          林晚晴
        </CardRow>
      </>
    ),
    请先登录: () => <LoginFirst text="登录后查看资产" />,
  },
};

/**
 * The index counts from 0 into the three titles.
 */
function Channels() {
  const [index, setIndex] = useState(0);
  return <Tabs titles={["全部", "用户", "视频"]} index={index} onSelect={setIndex} />;
}

/**
 * Starts with a word in the field, so the filled state shows first.
 */
function Search() {
  const [text, setText] = useState("晚安");
  return <SearchField label="搜索作品" value={text} onChange={setText} />;
}
