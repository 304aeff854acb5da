import { imageAddress } from "../../media/imageAddress";
import { drawView } from "../../ui/drawView";
import { coverOf } from "../Post";
import type { CardFace } from "./CardFace";
import { CardView } from "./CardView";
import { LikeView } from "./LikeView";
import { coverSize, FACE_SIZE } from "./shownSizes";

/** Draws a card before the app has loaded. The avatar loads lazily, so that the covers come first. */
export const drawCard = (face: CardFace) =>
  drawView(
    <CardView
      item={face}
      cover={<img src={imageAddress(coverOf(face), coverSize())} alt="" />}
      avatar={<img src={imageAddress(face.author.avatarUrl, FACE_SIZE)} alt="" loading="lazy" />}
      counts={<LikeView count={face.likes} />}
    />,
  );
