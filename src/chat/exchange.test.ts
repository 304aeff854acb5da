/*
 * Lets two devices write to each other while their sockets break and some history requests fail.
 * Each side sends in batches, retries what failed, and at the end loads the whole history. Both
 * must then show the same messages in the same order.
 */
import { expect, it, vi } from "vitest";
import { useTestServer } from "../api/testServer";
import type { DmConversation } from "./DmConversation";
import type { DmRepository } from "./DmRepository";
import { openDevice } from "./testDevice";

const MESSAGES = 200;
/**
 * A short wait for answers, so that lost frames soon count as failures.
 */
const ANSWER_MS = 40;
const HISTORY = "/api/v1/dm/conversations/messages";
/** The server allows a person thirty messages in ten seconds, retries included. */
const AT_ONCE = 20;
const PATIENCE = { interval: 1, timeout: 30_000 };
const WHOLE_MS = 120_000;

const server = useTestServer({ samples: "people" });

/**
 * A seeded generator, so the sequence is the same in each run. The seed must not be 0, which would
 * stay 0. Seed 7 gives the state 337897 first, or about 0.00016.
 */
function dice(seed: number): () => number {
  let state = seed;
  return () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
}

it(
  "loses, doubles and disorders nothing of what two people write while their lines break",
  async () => {
    const roll = dice(7);
    const devices = [await openDevice(0), await openDevice(1)];
    const sides = devices.map((device, index) => {
      const repository = new device.DmRepository(device.id, { answerMs: ANSWER_MS });
      const conversation = repository.conversationWith({ id: devices[1 - index]!.id });
      return { device, repository, conversation };
    });
    for (const { repository, conversation } of sides) await repository.loadMessages(conversation);

    let retries = 0;
    /** Loses all frames for a moment, then reconnects. Sometimes two requests for the history fail, too. */
    const cut = ({ socket, liveSocket }: (typeof devices)[number]) => {
      // Holds on to this socket, so that the timer closes the one that went dead and not a
      // successor.
      const lost = socket();
      lost.isDead = true;
      if (roll() < 0.5) void server.fail({ path: HISTORY, status: 500, times: 2 });
      setTimeout(() => {
        lost.close();
        void liveSocket.wake();
      }, roll() * 20);
    };
    const texts = sides.map((_side, side) =>
      Array.from({ length: MESSAGES / 2 }, (_, index) => `${side}: ${index}`),
    );
    await Promise.all(
      sides.map(async ({ device, repository, conversation }, side) => {
        // Five rounds of 20 messages for each side.
        for (let begun = 0; begun < MESSAGES / 2; begun += AT_ONCE) {
          server.pass(10_000);
          setTimeout(() => cut(device), roll() * 150);
          const some = texts[side]!.slice(begun, begun + AT_ONCE);
          // Failures are expected here, and `retryAll` deals with them.
          await Promise.allSettled(some.map((text) => repository.sendText(conversation, text)));
          const tries = await retryAll(repository, conversation);
          retries += tries;
        }
      }),
    );

    const seen = [];
    for (const { device, repository, conversation } of sides) {
      await device.liveSocket.wake();
      // Request failures left over from the last cut may still strike, so the loading is repeated
      // until it succeeds.
      await vi.waitFor(async () => {
        await repository.loadMessages(conversation);
        while (conversation.hasOlder) await repository.loadOlderMessages(conversation);
      }, PATIENCE);
      const all = conversation.messages.map(({ content }) => content);
      // Keeps only texts such as "0: 17", which this test wrote.
      seen.push(all.filter((text) => /^[01]: /.test(text)));
    }

    // Without any retry, the cuts would have tested nothing.
    expect(retries).toBeGreaterThan(0);
    expect(seen[0]).toHaveLength(MESSAGES);
    // Sorted first to find losses and doubles; the next line compares the order.
    expect(seen[0]!.toSorted()).toEqual(texts.flat().toSorted());
    expect(seen[1]).toEqual(seen[0]);
    for (const { repository } of sides) repository.close();
  },
  WHOLE_MS,
);

async function retryAll(repository: DmRepository, conversation: DmConversation): Promise<number> {
  // Looks for a failed message afresh each time, since a retry may fail again. Each attempt
  // counts.
  for (let retries = 0; ; retries++) {
    const failed = conversation.messages.find(({ status }) => status === "failed");
    if (!failed) return retries;
    await repository.retryMessage(conversation, failed).catch(() => {});
  }
}
