/*
 * Registers an account by phone number and ends with a refresh token, with which the caller can
 * sign in. The calls share one client, apart from that of the current session, and the details of
 * the last accepted sign-up. So `signUp` has to succeed before `sendCode` or `verify` can work.
 */
import type { AuthError, GoTrueClient } from "@supabase/auth-js";
import { environment } from "./environment";
import { hostedLogin } from "./HostedLogin";

const PRESET_AVATARS = 12;

interface NewMember {
  phone: string;
  password: string;
  name: string;
}

export class HostedRegistration {
  private loading: Promise<GoTrueClient> | undefined;
  private pending: NewMember | undefined;
  private isVerified = false;

  /** The first SMS code comes by itself. Call this again if the phone, password or name changes. */
  async signUp(member: NewMember): Promise<void> {
    const client = await this.client();
    const { phone, password, name } = member;
    const { data, error } = await client.signUp({
      phone,
      password,
      options: { channel: "sms", data: { name, avatar_url: pickAvatar() } },
    });
    throwIf(error);
    if (!data.user) throw new Error("注册失败，请检查手机号是否正确");
    // Set only after the service has accepted, so that a failed change leaves the former phone in
    // use for codes.
    this.pending = member;
  }

  async sendCode(): Promise<void> {
    const client = await this.client();
    const { error } = await client.signInWithOtp({
      phone: this.member.phone,
      options: { channel: "sms", shouldCreateUser: false },
    });
    throwIf(error);
  }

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
   * Call this when the registration page closes. Signs out if no code was verified, since some services sign
   * people in as soon as they sign up.
   */
  async abandon(): Promise<void> {
    if (this.isVerified) return;
    // Reads the field instead of calling `client()`, which would load a client just to sign out of
    // nothing.
    const client = await this.loading;
    await client?.signOut({ scope: "local" });
  }

  private get member(): NewMember {
    if (!this.pending) throw new Error("请先填写手机号");
    return this.pending;
  }

  private client(): Promise<GoTrueClient> {
    // Calls that overlap share this promise. A failed one is forgotten, or else each later call
    // would fail with it.
    this.loading ??= hostedLogin.registrationClient().catch((failure: unknown) => {
      this.loading = undefined;
      throw failure;
    });
    return this.loading;
  }
}

function throwIf(error: AuthError | null): void {
  if (error) throw error;
}

function pickAvatar(): string {
  // Gives 1 to 12: a random 0.5 becomes 1 + 6 = 7.
  const number = 1 + Math.floor(Math.random() * PRESET_AVATARS);
  return `${environment.apiRootUrl}/media/art/person-${number}.svg?w=240&h=240`;
}
