/** Why a message could not be sent. The message is for the person who reads it. */
export class DmRepositoryException extends Error {
  override readonly name = "DmRepositoryException";

  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

export const lineLost = () => new DmRepositoryException("DM_WS_CLOSED", "网络中断，请检查网络");
export const interrupted = () =>
  new DmRepositoryException("DM_WS_CLOSED", "消息发送失败，请点击重试");
export const noAnswer = () => new DmRepositoryException("WS_SEND_TIMEOUT", "发送超时，请稍后重试");
export const fileLost = () => new DmRepositoryException("MEDIA_NOT_FOUND", "图片文件不存在");
export const uploadFailed = () =>
  new DmRepositoryException("MEDIA_UPLOAD_FAILED", "图片上传失败，请稍后重试");
export const noPictureSent = () =>
  new DmRepositoryException("MEDIA_SEND_FAILED", "图片发送失败，请点击消息旁的重试按钮");
export const textTooLong = () =>
  new DmRepositoryException("DM_TEXT_TOO_LONG", "内容过长，请精简后重试");
