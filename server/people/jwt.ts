import { createHmac, timingSafeEqual } from "node:crypto";

export interface Claims {
  readonly sub: string;
  readonly session_id: string;
  /** The time of expiry in seconds, like all times in these tokens. */
  readonly exp: number;
  readonly [name: string]: unknown;
}

const HEADER = encode({ alg: "HS256", typ: "JWT" });

export function signJwt(claims: Claims, secret: string): string {
  const content = `${HEADER}.${encode(claims)}`;
  return `${content}.${signatureOf(content, secret).toString("base64url")}`;
}

/** The claims of a token that this server has signed, even if it has expired. */
export function verifyJwt(token: string, secret: string): Claims | undefined {
  const [header, claims, signature] = token.split(".");
  if (header !== HEADER || !claims || !signature) return undefined;
  const expected = signatureOf(`${header}.${claims}`, secret);
  const given = Buffer.from(signature, "base64url");
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return undefined;
  return JSON.parse(Buffer.from(claims, "base64url").toString());
}

function encode(value: unknown): string {
  return Buffer.from(JSON.stringify(value)).toString("base64url");
}

function signatureOf(content: string, secret: string): Buffer {
  return createHmac("sha256", secret).update(content).digest();
}
