import type { Injector } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CallService } from '../../core/calls/call-service.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { type LoginReply, SessionService } from '../../core/session/session-service.ts';
import { EnterpriseEntry } from '../public/enterprise-entry.ts';

const SETTLE_MS = 500;

/** Asks for a session in another enterprise; the server knows where the person may work. */
export const askToEnter = (injector: Injector, enterprise_id: number, by_link = false): Promise<LoginReply> =>
  firstValueFrom(
    injector.get(AuthService).signIn('SwitchEnterprise', { enterprise: { enterprise_id }, by_link }, true),
  );

/** Stores that session. A reload must follow, as after any other sign-in. */
export async function enterWith(injector: Injector, reply: LoginReply, enterpriseId: number): Promise<void> {
  await injector.get(SessionService).afterLoginSetup(reply);
  injector.get(CallService).setJassCallDetails(reply);
  const settle = new Promise((resolve) => setTimeout(resolve, SETTLE_MS));
  await Promise.all([settle, injector.get(EnterpriseEntry).loadSettings(enterpriseId, true)]);
}

/** Enters the enterprise that a link names. Whoever doesn't belong to it stays, and is told. */
export async function followInto(injector: Injector, enterpriseId: number, fromOutside: boolean): Promise<boolean> {
  try {
    await enterWith(injector, await askToEnter(injector, enterpriseId, fromOutside), enterpriseId);
    return true;
  } catch (error) {
    tellWhyNot(injector, error);
    return false;
  }
}

export function tellWhyNot(injector: Injector, error: unknown): void {
  const isStranger = parseApiError(error).status === 403;
  const text = isStranger ? 'SHELL.NOT_A_MEMBER' : injector.get(Refusals).explain(error);
  injector.get(UiUtilsService).displayWarningMessage(text);
}
