import type { FormEvent, ReactNode } from "react";
import type { NewLoginController } from "../NewLoginController";

interface Props {
  controller: NewLoginController;
  /** What the main button does, once the person has agreed to the terms. */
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
