import { type DirectMessage, readDirectMessage } from "../api/directMessages";
import { isRecord, RecordReader } from "../kernel/RecordReader";

export type DmNews =
  /** A message that the server has stored: another person's, or an own one from this or another device. */
  | {
      readonly kind: "message";
      readonly message: DirectMessage;
      readonly conversationId: string;
      readonly isStranger: boolean | undefined;
    }
  | { readonly kind: "accepted"; readonly clientMessageId: string }
  | {
      readonly kind: "refused";
      readonly clientMessageId: string;
      readonly text: string;
    }
  /** The signed-in person has read the messages up to `readSeq`, on this or another device. */
  | {
      readonly kind: "read";
      readonly conversationId: string;
      readonly readSeq: number;
      readonly unreadCount: number;
    }
  /** The person's relation to `peerId` has changed, as after a follow or a block. */
  | { readonly kind: "relation"; readonly peerId: string }
  /** The frame announces a message but lacks part of it. */
  | { readonly kind: "incomplete" };

const LAYERS = ["data", "content", "result", "payload"];

/**
 * Tells a direct message that isn't valid JSON from notices. Nothing else is read from it: its writer could
 * add fields to its text, and pose as somebody else.
 */
const DIRECT = /\b(sender|client_message|conversation)_id\b/;

export function readDmNews(frame: unknown): DmNews | undefined {
  const record = new RecordReader(frame);
  const answer = layersOf(record).find((layer) => typeOf(layer) === "send_message_ack");
  if (answer) return readAnswer(answer);
  const data = record.inner("data");
  switch (typeOf(record)) {
    case "error":
      return readRefusal([record, data], "消息发送失败，请稍后重试");
    case "new_message":
      return readMessage([data.inner("message"), data], data);
    case "dm.message.new":
    case "message.new":
      return readMessage([record], record);
    case "text":
      return readRelayed(record);
    case "conversation_read":
      return {
        kind: "read",
        conversationId: data.text("conversation_id"),
        readSeq: data.integer("read_seq"),
        unreadCount: data.integer("unread_count"),
      };
    case "relation_changed":
      return { kind: "relation", peerId: data.text("user_id") };
    default:
      return undefined;
  }
}

function readAnswer(answer: RecordReader): DmNews {
  const layers = layersOf(answer);
  if (!layers.some((layer) => layer.flag("is_duplicate") || layer.flag("success")))
    return readRefusal(layers, "消息发送失败，请点击重试");
  const messages = layers.map((layer) => layer.inner("message"));
  const around = layers.find((layer) => isRecord(layer.value("conversation"))) ?? answer;
  const news = readMessage([...messages, ...layers], around);
  return news.kind === "incomplete"
    ? { kind: "accepted", clientMessageId: clientIdIn(layers) }
    : news;
}

function readRefusal(layers: readonly RecordReader[], text: string): DmNews {
  return {
    kind: "refused",
    clientMessageId: clientIdIn(layers),
    text: firstIn(layers, "error_msg", "message") ?? text,
  };
}

const clientIdIn = (layers: readonly RecordReader[]) =>
  firstIn(layers, "client_message_id", "clientMessageId") ?? "";

const firstIn = (layers: readonly RecordReader[], ...names: string[]) =>
  layers.map((layer) => layer.filledText(...names)).find((found) => found !== undefined);

/** Reads a message that is wrapped in a frame of type "text". Ignores notices, which come in the same way. */
function readRelayed(record: RecordReader): DmNews | undefined {
  if (record.value("processing") === true) return undefined;
  const payload = objectIn(record.value("content"));
  const content = payload && objectIn(payload.value("message_content"));
  if (!content)
    return DIRECT.test(JSON.stringify(record.source)) ? { kind: "incomplete" } : undefined;
  const data = payload.inner("data");
  const stored = [data.inner("data"), data].map((layer) => layer.inner("message"));
  const isDirect = [...stored, content, payload].some(
    (layer) => layer.value("dm_message_type", "dm_message_content", "sender_id") !== undefined,
  );
  return isDirect ? readMessage([...stored, content, payload], payload) : undefined;
}

/** Reads a message whose values may be spread over several layers. */
function readMessage(layers: readonly RecordReader[], around: RecordReader): DmNews {
  const filled = layers.map(({ source }) =>
    Object.fromEntries(Object.entries(source).filter(([, value]) => value != null)),
  );
  const record = new RecordReader(Object.assign({}, ...filled.toReversed()));
  try {
    return {
      kind: "message",
      message: readDirectMessage(record),
      conversationId: record.filledText("conversation_id") ?? "",
      isStranger: around.inner("conversation").optionalFlag("is_stranger"),
    };
  } catch {
    return { kind: "incomplete" };
  }
}

const typeOf = (record: RecordReader) => record.text("type").trim().toLowerCase();

function objectIn(value: unknown): RecordReader | undefined {
  try {
    return new RecordReader(typeof value === "string" ? JSON.parse(value) : value);
  } catch {
    return undefined;
  }
}

function layersOf(record: RecordReader): RecordReader[] {
  const inner = LAYERS.map((name) => record.value(name)).filter(isRecord);
  return [record, ...inner.flatMap((layer) => layersOf(new RecordReader(layer)))];
}
