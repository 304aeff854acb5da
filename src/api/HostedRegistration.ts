import type { AuthError, GoTrueClient } from "@supabase/auth-js";
import { AvatarRandom } from "./AvatarRandom";
import { hostedLogin } from "./HostedLogin";

export interface NewMember {
  phone: string;
  password: string;
  name: string;
}

/** Makes an account with the hosted login. Nobody is signed in before the phone's owner has given the code. */
export class HostedRegistration {
  private loading: Promise<GoTrueClient> | undefined;
  private pending: NewMember | undefined;
  private isVerified = false;

  /** Sends a code. The same person again, after a look back, only gets another one. */
  async signUp(member: NewMember): Promise<void> {
    if (isSame(member, this.pending)) return this.sendCode();
    const client = await this.client();
    const { phone, password, name } = member;
    const { data, error } = await client.signUp({
      phone,
      password,
      options: { channel: "sms", data: { name, avatar_url: AvatarRandom.pickRandomImage() } },
    });
    throwIf(error);
    if (!data.user) throw new Error("注册失败，请检查手机号是否正确");
    this.pending = member;
  }

  async sendCode(): Promise<void> {
    const client = await this.client();
    const options = { channel: "sms", shouldCreateUser: false } as const;
    throwIf((await client.signInWithOtp({ phone: this.phone, options })).error);
  }

  /** Gives the token with which the app signs in. */
  async verify(code: string): Promise<string> {
    const client = await this.client();
    const { data, error } = await client.verifyOtp({ type: "sms", phone: this.phone, token: code });
    throwIf(error);
    if (!data.session) throw new Error("注册失败，请检查验证码是否正确");
    this.isVerified = true;
    return data.session.refresh_token;
  }

  /** For a page left before the code: some services sign people in with their sign-up. */
  async abandon(): Promise<void> {
    if (this.isVerified) return;
    const client = await this.loading;
    await client?.signOut({ scope: "local" });
  }

  private get phone(): string {
    if (!this.pending) throw new Error("请先填写手机号");
    return this.pending.phone;
  }

  private client(): Promise<GoTrueClient> {
    this.loading ??= hostedLogin.strangersClient().catch((failure: unknown) => {
      this.loading = undefined;
      throw failure;
    });
    return this.loading;
  }
}

function isSame(member: NewMember, other: NewMember | undefined): boolean {
  return JSON.stringify(member) === JSON.stringify(other);
}

function throwIf(error: AuthError | null): void {
  if (error) throw error;
}
