/*
 * Shows the form controls, each held by a small component with its own state, and one whole page
 * built from the same pieces. Specimens are drawn directly in the gallery, while the page is
 * created only when its button is tapped. Nothing entered here leaves the component that holds it.
 */
import { useState } from "react";
import { pages } from "../../kernel/PageStack";
import { ChoiceChips } from "../../ui/form/ChoiceChips";
import { FormFooter } from "../../ui/form/FormFooter";
import { FormPage } from "../../ui/form/FormPage";
import { FormSection } from "../../ui/form/FormSection";
import { SelectField } from "../../ui/form/SelectField";
import { TextBox } from "../../ui/form/TextBox";
import { TextField } from "../../ui/form/TextField";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import type { GalleryGroup } from "./GalleryGroup";

/**
 * Value and label are the same text, so "3:4" is both what the state holds and what the chip
 * shows.
 */
const SIZES = ["1:1", "3:4", "9:16", "16:9"].map((value) => ({ value, label: value }));
const LONGEST_PROMPT = 1000;

export const Forms: GalleryGroup = {
  title: "表单",
  specimens: {
    一行文字: Name,
    // onText does nothing, so the value stays "-1" and the error stays in view whatever is typed.
    有错误: () => (
      <TextField label="价格（元）" value="-1" error="请输入正确的价格" onText={() => {}} />
    ),
    "多行文字，随内容变高": Story,
    "提示词，写满为止": Prompt,
    从多项中选一: Genre,
    // The aside is fixed text that counts the entries of SIZES; change both together.
    分节: () => (
      <FormSection title="画面比例" aside="共4种">
        <Sizes />
      </FormSection>
    ),
    主按钮旁的设置: () => (
      <FormFooter>
        <button type="button" style={{ textAlign: "center" }}>
          9:16 · 2张
        </button>
        <GradientButton>
          <Icon name="film" size={18} />
          12 生成
        </GradientButton>
      </FormFooter>
    ),
  },
  actions: { 整页: () => pages.openPage(<SamplePage />) },
};

function Name() {
  const [name, setName] = useState("");
  return <TextField label="名称" hint="请输入名称" value={name} onText={setName} />;
}

/**
 * Starts with text already in the box, unlike Prompt, so the filled state shows without typing.
 */
function Story() {
  const [story, setStory] = useState("她回到小城，雨还没有停。");
  return <TextBox hint="请输入简介" longest={20} value={story} onText={setStory} />;
}

/**
 * Used both as a specimen and inside SamplePage. Each place mounts its own copy, so text typed in
 * one doesn't appear in the other.
 */
function Prompt() {
  const [prompt, setPrompt] = useState("");
  return (
    <TextBox
      hint="请输入风格描述，如：古风、水彩、油画、卡通等..."
      lines={5}
      mostLines={5}
      limit={LONGEST_PROMPT}
      value={prompt}
      onText={setPrompt}
    >
      <button type="button">上传音频</button>
    </TextBox>
  );
}

/**
 * The state starts as undefined, which equals none of the options, so nothing is chosen at first.
 */
function Genre() {
  const [genre, setGenre] = useState<string>();
  return (
    <SelectField
      label="剧本题材"
      hint="请选择剧本题材"
      options={["爱情", "悬疑", "喜剧"]}
      value={genre}
      onChange={setGenre}
    />
  );
}

/**
 * The starting value must be one of the values in SIZES, or no chip would match it.
 */
function Sizes() {
  const [size, setSize] = useState("3:4");
  return <ChoiceChips label="画面比例" options={SIZES} value={size} onChange={setSize} />;
}

const SamplePage = () => (
  <FormPage title="图片生成" footer={<GradientButton>生成</GradientButton>}>
    <FormSection title="风格描述">
      <Prompt />
    </FormSection>
    <FormSection title="画面比例">
      <Sizes />
    </FormSection>
  </FormPage>
);
