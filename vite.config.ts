import react from "@vitejs/plugin-react";
import { defineConfig } from "vitest/config";

const server = `http://127.0.0.1:${process.env.PORT ?? 8080}`;

export default defineConfig({
  plugins: [react()],
  server: {
    host: "127.0.0.1",
    proxy: Object.fromEntries(["/api", "/auth", "/dev"].map((path) => [path, server])),
  },
  build: { target: "es2023" },
  test: {
    include: ["src/**/*.test.{ts,tsx}", "server/**/*.test.ts"],
    // Its imports lack the file endings that Node asks for.
    server: { deps: { inline: ["@material/material-color-utilities"] } },
  },
});
