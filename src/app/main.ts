import "../ui/theme.css";
import { removeFirstCards, showFirstCards } from "./firstCards";

start().catch((failure: unknown) => {
  // Part of the app's code may be lost. The page holds a message for that, with a retry.
  document.getElementById("lost")!.hidden = false;
  throw failure;
});

async function start(): Promise<void> {
  await showFirstCards();
  const { bootstrapApp } = await import("./bootstrapApp");
  await bootstrapApp();
  removeFirstCards();
}
