/*
 * Collects one or two pictures and a description in a bottom sheet and starts a picture generation
 * from them. The entries belong to the `OneShotForm` passed in, so the sheet can be closed and
 * reopened without losing them. Picked files go through `keepPicture`, whose path is then stored
 * in the entries; `generate` checks them, builds the job for the current mode and hands it to
 * `openOneShot`.
 */
import { observer } from "mobx-react-lite";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { PROMPT_BEGINNINGS } from "../../../generation/recipe";
import { ImagePickerWidget } from "../../../generation/references/ImagePickerWidget";
import { BottomSheet } from "../../../ui/BottomSheet";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { FormSection } from "../../../ui/form/FormSection";
import { TextBox } from "../../../ui/form/TextBox";
import { GradientButton } from "../../../ui/GradientButton";
import { SheetHeader } from "../../../ui/SheetHeader";
import { Switch } from "../../../ui/Switch";
import styles from "./AiPhotoForm.module.css";
import { openOneShot } from "./openOneShot";
import { keepPicture } from "./keepPicture";
import type { OneShotForm } from "./OneShotForm";

/**
 * Limits the text box here and also cuts the prompt the page below starts with, so both agree.
 */
export const LONGEST_PROMPT = 200;
/**
 * Used for width and height alike, which must match the "1:1" written into the recipe.
 */
const SIDE = 1024;

/**
 * The order matters: the index of a place is the index of its picture in `entries.pictures`, so in
 * joint mode 0 is left and 1 is right. `name` is also the React key and appears in the message
 * about a missing picture, so it must be unique within a mode.
 */
const PLACES = {
  single: [
    {
      name: "参考图片",
      title: "必选：请上传参考图片",
      subtitle: "支持JPG、PNG格式，将基于此图片生成",
      done: "图片选择成功",
    },
  ],
  joint: [
    {
      name: "左侧图片",
      title: "必选：左侧图片",
      subtitle: "点击上传左侧参考图",
      done: "左侧图片选择成功",
    },
    {
      name: "右侧图片",
      title: "必选：右侧图片",
      subtitle: "点击上传右侧参考图",
      done: "右侧图片选择成功",
    },
  ],
};

/** Closing this sheet needs no confirmation, since the page below keeps the form's content. */
const KEPT = { isKept: true };

const toast = (text: string) => CustomSnackBar.showCenterToast(text);

/**
 * `pictures` may be shorter than the number of places, and a missing item means an empty place.
 * Switching `isJoint` empties the list, because an index stands for a different place in each
 * mode.
 */
export interface PhotoEntries {
  readonly isJoint: boolean;
  readonly pictures: readonly (string | undefined)[];
  readonly prompt: string;
}

export const AiPhotoForm = observer(({ form }: { form: OneShotForm<PhotoEntries> }) => {
  const page = usePage();
  usePageController(() => KEPT);
  const { edit } = form;
  const { isJoint, pictures, prompt } = form.entries;
  const places = PLACES[isJoint ? "joint" : "single"];

  const put = (index: number, file: File) =>
    keepPicture(file, (path) => {
      // Rebuilds the list to the full number of places so that positions hold. In joint mode,
      // putting "b.jpg" at index 1 of an empty list gives [undefined, "b.jpg"], and the left place
      // stays empty.
      edit({ pictures: places.map((_, at) => (at === index ? path : pictures[at])) });
      toast(places[index]!.done);
    });

  // Stops at the first problem with one toast. Pictures are checked before the description, and a
  // description of blanks alone counts as missing.
  function generate() {
    const description = prompt.trim();
    const missing = places.filter((_, index) => !pictures[index]).map(({ name }) => name);
    // If both pictures are missing the toast names both sides, otherwise only the one that is
    // absent.
    if (isJoint && missing.length > 0)
      return toast(`合拍模式必须上传${missing.length > 1 ? "左侧和右侧图片" : missing[0]}`);
    if (missing.length > 0) return toast("必须上传参考图片才能生成");
    if (!description) return toast("必须输入图片描述才能生成");

    // The checks above have made sure every place is filled; the filter is there to drop undefined
    // from the type. The user's own description goes into `prompt` and the recipe, while the job
    // may carry a longer text.
    const hasBegun = openOneShot(form, {
      job: { kind: "image", job: isJoint ? jointJob(description) : singleJob(description) },
      pictures: pictures.filter((picture) => picture !== undefined),
      prompt: description,
      recipe: { prompt: description, aspect_ratio: "1:1", num_outputs: 1 },
      generationType: "ai_photo",
    });
    // Without a start the sheet stays open, so the user can try again with the same entries.
    if (hasBegun) pages.remove(page);
  }

  return (
    <BottomSheet label="圆梦相片生成">
      <div className={styles.sheet}>
        <SheetHeader title="圆梦相片生成" />
        <div className={styles.fields}>
          <FormSection title="上传参考图片" aside="必选项">
            <label className={styles.mode}>
              {isJoint ? "合拍模式" : "单图模式"}
              <Switch
                label="合拍模式"
                checked={isJoint}
                onChange={(joint) => edit({ isJoint: joint, pictures: [] })}
              />
            </label>
            <div className={styles.pictures} data-joint={isJoint}>
              {places.map(({ name, title, subtitle }, index) => (
                <ImagePickerWidget
                  key={name}
                  currentImage={pictures[index]}
                  title={title}
                  subtitle={subtitle}
                  onImageSelected={(file) => void put(index, file)}
                />
              ))}
            </div>
          </FormSection>
          <FormSection title="描述您想要的照片" aside="必选项">
            <TextBox
              hint="必填：请描述您想要的图片效果，例如：一个人坐在窗边读书，阳光透过窗户洒在桌上"
              aria-label="描述您想要的照片"
              lines={3}
              limit={LONGEST_PROMPT}
              value={prompt}
              onText={(text) => edit({ prompt: text })}
            />
          </FormSection>
        </div>
        <GradientButton onClick={generate}>开始生成</GradientButton>
      </div>
    </BottomSheet>
  );
});

const basis = { width: SIDE, height: SIDE, count: 1 };

const singleJob = (prompt: string) => ({
  ...basis,
  prompt,
  sequentialImageGeneration: "disabled",
});

/**
 * Puts a fixed beginning before the description, in the job only. `basis` comes first in the
 * spread, so fields named here would win over it.
 */
const jointJob = (prompt: string) => ({
  ...basis,
  prompt: PROMPT_BEGINNINGS.joint + prompt,
  multiImageMode: "sequence",
  sequentialImageGeneration: "auto",
  sequentialImageGenerationOptions: { max_images: 8 },
});
