/*
 * Sends a file to the storage in numbered parts, and goes on where an interrupted upload stopped.
 * `run` asks the storage which parts it holds, sends the others three at a time, completes the
 * upload and then deletes the checkpoint. The bytes sent for each part are kept in one map, whose
 * sum is reported as progress. If a step fails, the checkpoint isn't deleted, so a later run can
 * use it.
 */
import { now } from "../kernel/clock";
import { type Checkpoint, checkpoints } from "./checkpoints";
import type { StoredObject, UploadedPart } from "./StoredObject";

type Place = Omit<Checkpoint, "uploadId" | "begunAt">;

const MIB = 1024 * 1024;
/** Some storage services list no more parts than this at a time. */
const MOST_PARTS = 1000;
const PARTS_AT_ONCE = 3;

export class OssResumableMultipartUpload {
  private readonly partSize: number;
  private readonly count: number;
  /** The bytes sent, by part number. */
  private readonly sent = new Map<number, number>();

  constructor(
    private readonly object: StoredObject,
    private readonly file: File,
    private readonly type: string,
    private readonly onProgress: (sent: number) => void,
  ) {
    // Rounded up to whole MiB, which keeps the count within 1000: a file of 2500 MiB gets parts of
    // 3 MiB, 834 in all. The size depends on the file alone, so a continued upload is cut at the
    // same places.
    this.partSize = Math.ceil(file.size / MOST_PARTS / MIB) * MIB;
    this.count = Math.ceil(file.size / this.partSize);
  }

  async run(place: Place, checkpoint: Checkpoint | undefined): Promise<void> {
    // An empty list still counts as present, and the upload goes on under its old id. Undefined
    // means that the storage doesn't know the upload.
    const present = checkpoint && (await this.object.parts(checkpoint.uploadId));
    // If the storage no longer knows the upload, it may be complete already.
    if (present || !checkpoint || !(await this.isStored())) {
      const uploadId = present ? checkpoint.uploadId : await this.begin(place);
      await this.finish(uploadId, await this.sendMissing(uploadId, present ?? []));
    }
    checkpoints.delete(place.id);
  }

  private async begin(place: Place): Promise<string> {
    const uploadId = await this.object.begin(this.type);
    checkpoints.put({ ...place, uploadId, begunAt: now() });
    return uploadId;
  }

  private async sendMissing(
    uploadId: string,
    present: readonly UploadedPart[],
  ): Promise<UploadedPart[]> {
    // A stored part whose size doesn't fit the present cut is sent again.
    const parts = present.filter(({ number, size }) => size === this.slice(number).size);
    for (const { number, size } of parts) this.note(number, size);

    const known = new Set(parts.map(({ number }) => number));
    // All senders draw from this one iterator, so each number is taken once. With a plain array,
    // each sender would send every part.
    const missing = Array.from({ length: this.count }, (_, index) => index + 1)
      .filter((number) => !known.has(number))
      .values();
    const sendNext = async () => {
      for (const number of missing) parts.push(await this.sendPart(uploadId, number));
    };
    await Promise.all(Array.from({ length: PARTS_AT_ONCE }, sendNext));
    // Parts finish in any order, but the storage wants them listed by ascending number.
    return parts.toSorted((a, b) => a.number - b.number);
  }

  private async sendPart(uploadId: string, number: number): Promise<UploadedPart> {
    const slice = this.slice(number);
    const part = await this.object.putPart(uploadId, number, slice, (sent) =>
      this.note(number, sent),
    );
    this.note(number, slice.size);
    return part;
  }

  private async finish(uploadId: string, parts: readonly UploadedPart[]): Promise<void> {
    try {
      await this.object.complete(uploadId, parts);
    } catch (error) {
      // The storage may have put the file together although its reply was lost. An object of the
      // full size therefore counts as success.
      if (!(await this.isStored())) throw error;
    }
  }

  private async isStored(): Promise<boolean> {
    return (await this.object.size()) === this.file.size;
  }

  private slice(number: number): Blob {
    return this.file.slice((number - 1) * this.partSize, number * this.partSize);
  }

  private note(number: number, sent: number): void {
    // Sets the part's count rather than adding to it, so a part that is sent again starts over and
    // the sum may fall for a while.
    this.sent.set(number, sent);
    this.onProgress([...this.sent.values()].reduce((sum, each) => sum + each, 0));
  }
}
