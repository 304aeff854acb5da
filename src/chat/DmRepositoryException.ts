/**
 * Carries a text that can be shown to the person as it is. `OutgoingMessage.fail` copies it into
 * the message, and `hear` wraps the server's own refusals in the same class.
 */
export class DmRepositoryException extends Error {
  override readonly name = "DmRepositoryException";
}

/**
 * Functions, so that each failure gets a new error with its own stack trace.
 */
export const lineLost = () => new DmRepositoryException("网络中断，请检查网络");
export const notReady = () => new DmRepositoryException("私信服务正在初始化，请稍后重试");
export const interrupted = () => new DmRepositoryException("消息发送失败，请点击重试");
export const retryFailed = () => new DmRepositoryException("重试失败，请稍后重试");
export const noAnswer = () => new DmRepositoryException("发送超时，请稍后重试");
export const fileLost = () => new DmRepositoryException("图片文件不存在");
export const unreadable = () => new DmRepositoryException("这张图片打不开");
export const noRoom = () =>
  new DmRepositoryException("图片无法存到手机上，发送完之前请不要关闭应用");
export const uploadFailed = () => new DmRepositoryException("图片上传失败，请稍后重试");
export const noPictureSent = () =>
  new DmRepositoryException("图片发送失败，请点击消息旁的重试按钮");
