/*
 * Lists the script's characters with their faces and lets the person change them. The tab loads
 * the face lists when it mounts, and one loader serves both its own refresh button and the sheet.
 * A tap on a card opens the sheet, and the chosen id goes to the director.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import type { CharacterModel } from "../../../api/scripts/CharacterModel";
import { bestEffort } from "../../../kernel/bestEffort";
import { useReturn } from "../../../kernel/PageContext";
import { CachedImage } from "../../../media/CachedImage";
import { square } from "../../../media/ShownSize";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import tab from "../parts/tab.module.css";
import type { TabProps } from "../TabProps";
import { availableFaces, FaceLoader, loadFaces } from "./faces";
import { chooseFace } from "./FaceSheet";
import styles from "./Faces.module.css";

export const FacesTab = observer(({ director }: TabProps) => {
  // Created in the initializer, so that the same loader lasts as long as the tab is mounted.
  const [loader] = useState(() => new FaceLoader());
  // The void matters, since React would take a returned promise for a cleanup function.
  useEffect(() => void loader.load(), [loader]);
  // Goes past the loader, so this reload shows no spinner and a failure of it doesn't appear as a
  // problem.
  useReturn(() => bestEffort(loadFaces()));
  const { characters } = director.script;
  const { length } = availableFaces();

  // Without a choice the character keeps the face it had.
  async function cast(character: CharacterModel) {
    const faceId = await chooseFace({ character, cast: characters, loader });
    if (faceId) void director.castFace(character.id, faceId);
  }

  return (
    <div className={tab.list}>
      <div className={tab.title}>
        <h2>角色列表 ({characters.length}个)</h2>
        <button
          type="button"
          className={tab.act}
          aria-label="刷新人脸数据"
          disabled={loader.isLoading}
          onClick={() => void loader.load()}
        >
          {loader.isLoading ? <Spinner size={14} /> : <Icon name="refresh" size={14} />}
          已拥有 {length} 张人脸
        </button>
      </div>
      {loader.problem && <p className={tab.failure}>加载人脸数据失败：{loader.problem}</p>}
      {characters.map((character) => (
        <CharacterCard
          key={character.id}
          character={character}
          onTap={() => void cast(character)}
        />
      ))}
    </div>
  );
});

interface Props {
  character: CharacterModel;
  onTap: () => void;
}

const CharacterCard = observer(({ character: { name, description, faceId }, onTap }: Props) => {
  // A face id that is not in the loaded lists counts as no face. The portrait then falls back to
  // the first character of the name, or to "?" if the name is empty.
  const face = availableFaces().find(({ id }) => id === faceId);
  return (
    <button type="button" className={`${tab.card} ${styles.character}`} onClick={onTap}>
      <span className={styles.portrait}>
        {face?.imageUrls[0] ? (
          <CachedImage
            url={face.imageUrls[0]}
            shown={square(52)}
            errorView={<Icon name="person" />}
          />
        ) : (
          (face && <Icon name="person" />) || (name.at(0) ?? "?")
        )}
      </span>
      <span className={styles.words}>
        <strong>{name}</strong>
        {face && <em>{face.name} 饰</em>}
        <small>{description || "暂无描述"}</small>
      </span>
      <Icon name={face ? "write" : "add"} size={20} />
    </button>
  );
});
