import type { AuthError, GoTrueClient } from "@supabase/auth-js";
import { presetAvatars } from "./presetAvatars";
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

  /** Sends a code, which stands for these details: whoever else asks with the same number gets another. */
  async signUp(member: NewMember): Promise<void> {
    const client = await this.client();
    const { phone, password, name } = member;
    const { data, error } = await client.signUp({
      phone,
      password,
      options: { channel: "sms", data: { name, avatar_url: presetAvatars.pickOne() } },
    });
    throwIf(error);
    if (!data.user) throw new Error("注册失败，请检查手机号是否正确");
    this.pending = member;
  }

  sendCode(): Promise<void> {
    return this.signUp(this.member);
  }

  /** Gives the refresh token with which the app signs in. */
  async verify(code: string): Promise<string> {
    const client = await this.client();
    const { data, error } = await client.verifyOtp({
      type: "sms",
      phone: this.member.phone,
      token: code,
    });
    throwIf(error);
    if (!data.session) throw new Error("注册失败，请检查验证码是否正确");
    this.isVerified = true;
    return data.session.refresh_token;
  }

  /**
   * For a page that is left before the code was typed. Signs out, since some services sign people in as soon
   * as they sign up.
   */
  async abandon(): Promise<void> {
    if (this.isVerified) return;
    const client = await this.loading;
    await client?.signOut({ scope: "local" });
  }

  private get member(): NewMember {
    if (!this.pending) throw new Error("请先填写手机号");
    return this.pending;
  }

  private client(): Promise<GoTrueClient> {
    this.loading ??= hostedLogin.strangersClient().catch((failure: unknown) => {
      this.loading = undefined;
      throw failure;
    });
    return this.loading;
  }
}

function throwIf(error: AuthError | null): void {
  if (error) throw error;
}
