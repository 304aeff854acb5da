import "../ui/theme.css";
import { removeFirstCards, showFirstCards } from "./firstCards";

void start();

async function start(): Promise<void> {
  await showFirstCards();
  const { bootstrapApp } = await import("./bootstrapApp");
  await bootstrapApp();
  removeFirstCards();
}
