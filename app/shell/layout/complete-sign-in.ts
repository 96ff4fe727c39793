import type { Injector } from '@angular/core';
import { SessionService } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { UiSettingsInUse } from '../../core/session/ui-settings-in-use.ts';
import { EnterpriseEntry } from '../public/enterprise-entry.ts';

/** Does the rest of a sign-in whose window was closed in the middle of it. A reload must follow, as after any other. */
export async function completeSignIn(injector: Injector): Promise<void> {
  await injector.get(SessionService).complete();
  await injector.get(UiSettingsInUse).catchUp();
  await injector.get(EnterpriseEntry).loadSettings(session.enterpriseId, false);
}
