import { inject, Injectable } from '@angular/core';
import { recordStatusEnum } from '../../../domain/constants/record-statuses.ts';
import type { LoginUser } from '../../../domain/admin/users/login.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { ConfigurationService } from '../configuration/configuration-service.ts';
import { Dialogs } from '../dialogs/dialogs.ts';
import { LoggerService } from '../logger.ts';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { RecordLookups } from '../records/record-lookups.ts';
import { Collections } from '../rest/collections.ts';
import { SessionService } from '../session/session-service.ts';

@Injectable({ providedIn: 'root' })
export class UserService {
  readonly #profiles = inject(Collections).of(userProfile);
  readonly #configuration = inject(ConfigurationService);
  readonly #lookups = inject(RecordLookups);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(UiUtilsService);
  readonly #session = inject(SessionService);
  readonly #logger = inject(LoggerService);

  /** Deactivates the person's own account after a confirmation. */
  async changeStatus(user: LoginUser, status: typeof recordStatusEnum.DEACTIVATE): Promise<void> {
    const codes = this.#configuration.getLookupCodesListJson(user.enterprise.enterprise_id, 'list');
    // The question is on screen meanwhile; what went wrong shows after the answer.
    codes.catch(() => undefined);
    if (!(await this.#dialogs.confirm({ title: 'ACCOUNT.ARE_YOU_SURE', text: 'ACCOUNT.DEACTIVATE' }))) return;
    try {
      await this.updateUserStatus(status, user, (await codes)['USER_STATUSES'] ?? []);
    } catch (error) {
      this.#logger.setLoggerError('UserService', 'changeStatus', error);
    }
  }

  async updateUserStatus(
    name: string,
    user: LoginUser,
    statuses: readonly { lookup_id: number; lookup_name: string }[],
  ): Promise<void> {
    const status = statuses.find((code) => code.lookup_name === name);
    const { default_enterprise } = user.enterprise as { default_enterprise?: boolean };
    await this.#profiles.patch(user.user_profile_id, {
      is_enabled: true,
      enterprise: { ...this.#lookups.getSelcetedEnterpriseObj(), default_enterprise },
      status: status && { lookup_id: status.lookup_id, lookup_name: status.lookup_name },
      participant_groups: (user as Partial<UserProfile>).participant_groups,
      dependent_groups: [],
    });
    this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_DEACTIVATE');
    // The server has ended the session, so the local one is cleared too.
    this.#session.logoutUser();
  }
}
