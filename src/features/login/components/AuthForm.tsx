import type { FormEvent, ReactNode } from "react";
import type { LoginController } from "../LoginController";

interface Props {
  controller: LoginController;
  /** What the main button does, once the person has accepted the agreements. */
  action: () => Promise<void>;
  className?: string;
  children: ReactNode;
}

export function AuthForm({ controller, action, className, children }: Props) {
  function submit(event: FormEvent) {
    event.preventDefault();
    void controller.ensureAgreement(action);
  }

  return (
    <form className={className} onSubmit={submit} noValidate>
      {children}
    </form>
  );
}
