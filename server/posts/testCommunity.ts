/*
 * Starts a server for tests and lets people join it through its own routes. `join` logs a person
 * in by phone and code, sets the name, and returns helpers that act with that person's token.
 * Everybody in a community shares the server, the phone counter and a clock that runs `ahead` of
 * real time. `close` shuts the server down.
 */
import { randomUUID } from "node:crypto";
import { createServer } from "../createServer";
import { FROM_HERE, testClient } from "../testClient";

export type Person = Awaited<ReturnType<ReturnType<typeof testCommunity>["join"]>>;

export function testCommunity() {
  let ahead = 0;
  const clock = () => Date.now() + ahead;
  const app = createServer({ hasDevCalls: true, clock, thinkingMs: 0, samples: "none" });
  const client = testClient(app);
  let phones = 13900000000;

  return {
    close: () => app.close(),
    guest: client,
    // Lets a test skip a waiting time by moving the shared clock; real timers don't notice.
    pass: (milliseconds: number) => void (ahead += milliseconds),
    async join(name: string) {
      // Counting up first gives each person a number of their own, and so a separate login.
      const phone = String(++phones);
      const sms_code = await client.smsCode(phone);
      const token: string = (await client.post("/api/v2/login/phone", { phone, sms_code })).data;
      const post = (path: string, body: object = {}, once?: string) =>
        client.post(`/api/v1${path}`, body, token, once);
      await post("/user/change", { name });
      const { data } = await client.get("/api/v1/user/info", token);
      return {
        id: data.user_id as string,
        post,
        delete: (path: string) => client.delete(`/api/v1${path}`, token),
        async publish(title: string, changes: object = {}): Promise<string> {
          // Moves the clock, so that no two posts have the same time.
          ahead++;
          // `changes` is spread last below, so a test can replace any of these values, the video
          // included.
          const usual = { title, description: "正文", content_type: "VIDEO", type: 2 };
          const media = { video_url: "/media/clips/city.mp4" };
          return (await post("/newPost/create", { ...usual, ...media, ...changes })).data.post_id;
        },
        async write(receiver_id: string, dm_message_content: string) {
          const socket = await app.injectWS(`/ws/${data.user_id}`, FROM_HERE);
          // Listens before anything is sent, so the answer can't be missed. Other frames are
          // passed over; without an acknowledgement the promise stays open until the test times
          // out.
          const answer = new Promise<Record<string, unknown>>((resolve) =>
            socket.on("message", (text) => {
              const frame = JSON.parse(String(text));
              if (frame.type === "send_message_ack") resolve(frame);
            }),
          );
          const message_content = {
            message_type: "15",
            client_message_id: randomUUID(),
            receiver_id,
            dm_message_type: "text",
            dm_message_content,
          };
          // The token goes first, and the message follows without waiting for a reply to it.
          socket.send(JSON.stringify({ type: "auth", token }));
          socket.send(JSON.stringify({ type: "text", content: { message_content } }));
          const ack = await answer;
          socket.terminate();
          return ack;
        },
        async comment(post_id: string, content: string, changes: object = {}): Promise<string> {
          // Sets comments at least a millisecond apart, so that their order by time is definite.
          ahead++;
          return (await post("/newPost/add/comment", { post_id, content, ...changes })).data
            .comment_id;
        },
        // Gives only the titles, in the server's order, so that a test can compare a whole list at
        // once.
        async read(path: string, body: object = {}): Promise<string[]> {
          const reply = await post(path, body);
          return reply.data.items.map(({ title }: { title: string }) => title);
        },
      };
    },
  };
}
