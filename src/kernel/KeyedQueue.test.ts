/*
 * Checks that `KeyedQueue` runs the work of one key in turn, goes on after a failure and lets
 * other keys pass.
 */
import { expect, test } from "vitest";
import { KeyedQueue } from "./KeyedQueue";

const fail = () => Promise.reject(new Error("full"));
const tick = () => new Promise((resolve) => setTimeout(resolve));

test("changes of one key never overlap, and a failure stops none of them", async () => {
  const queue = new KeyedQueue();
  let total = 0;
  const add = async () => {
    // Reading before the wait and writing after it loses an addition whenever two runs overlap, so
    // only strict turns reach 3.
    const read = total;
    await tick();
    total = read + 1;
  };

  const results = await Promise.allSettled([add, fail, add, add].map((w) => queue.run("cart", w)));

  expect(total).toBe(3);
  expect(results.map((result) => result.status)).toEqual([
    "fulfilled",
    "rejected",
    "fulfilled",
    "fulfilled",
  ]);
});

test("another key does not wait, and finished keys are forgotten", async () => {
  const queue = new KeyedQueue();
  const order: string[] = [];
  const slow = queue.run("a", async () => {
    await tick();
    order.push("a");
  });
  await queue.run("b", () => order.push("b"));
  await slow;
  expect(order).toEqual(["b", "a"]);

  await tick();
  // The brackets reach a private field, which TypeScript refuses with a dot.
  expect(queue["ends"].size).toBe(0);
});
