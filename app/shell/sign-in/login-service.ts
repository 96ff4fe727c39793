import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { LoginRequest, LogoutInfo } from '../../../domain/admin/users/login.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { LoginReply } from '../../core/session/session-service.ts';

/** A person's work resource in an enterprise, as drop-downs offer it. */
export interface WorkResourceOption {
  ID: number;
  NAME: string;
  employment_profiles?: {
    employment_role?: LookupRef;
    department_head?: { work_resource_id: number };
    supervisor?: { work_resource_id: number };
  };
}

@Injectable({ providedIn: 'root' })
export class LoginService {
  readonly #rest = inject(AuthService);
  readonly #accounts = inject(Collections).of(userAccount);

  getLogin(request: LoginRequest): Promise<LoginReply> {
    return firstValueFrom(this.#rest.signIn('Login', request));
  }

  /** Records the sign-out. The server ends the caller's own session and ignores the id. */
  getlogoutData(id: number | string, info: LogoutInfo): Promise<object> {
    return this.#accounts.run('Logout', info, id || 0);
  }

  getworkresource(userProfileId: number | string, enterpriseId: number | string): Promise<WorkResourceOption[]> {
    const query = `type=drop&user_profile_id=${userProfileId}&enterprise.enterprise_id=${enterpriseId}`;
    return this.#rest.read(`api/v1/workresources?${query}`);
  }
}
