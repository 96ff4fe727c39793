import type { Injector } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored } from '../../core/local-storage.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { UiSettingsInUse } from '../../core/session/ui-settings-in-use.ts';
import { EnterpriseEntry } from '../public/enterprise-entry.ts';

/** Does the rest of a sign-in whose window was closed in the middle of it. A reload must follow, as after any other. */
export async function completeSignIn(injector: Injector): Promise<void> {
  await injector.get(SessionService).complete();
  await injector.get(UiSettingsInUse).catchUp();
  await injector.get(EnterpriseEntry).loadSettings(Number(stored(storageKeysEnum.LOG_IN_ENTERPRISE_ID)), false);
}
