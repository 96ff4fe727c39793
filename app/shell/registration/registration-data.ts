import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { isByInvitation } from '../../../domain/admin/tenants/guest-entry.ts';
import { userTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import {
  ConfigurationService,
  type LookupCodeListJson,
  type LookupOption,
} from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { Option } from '../../framework/controls/option.ts';
import { DemoEnterprisesService, type EnterpriseTile } from '../public/demo-enterprises-service.ts';

type Id = number | string;

export interface UserTypeOption extends Option {
  readonly user_type_id: number;
  readonly user_type_name: string;
  readonly user_type_display_name: string;
}

export interface SportOption extends Option {
  readonly _id: number;
  readonly sport_id: number;
  readonly sport_name: string;
}

interface PublishedSport {
  readonly _id: number;
  readonly NAME?: string;
  readonly sport: { readonly display_name: string };
}

/** What the registration pages offer and send. All of it goes without a session. */
@Injectable({ providedIn: 'root' })
export class RegistrationData {
  readonly #configuration = inject(ConfigurationService);
  readonly #files = inject(PublishedFiles);
  readonly #rest = inject(AuthService);
  readonly #enterprises = inject(DemoEnterprisesService);
  readonly #requests = inject(Collections).of(userTypeRegistration);
  readonly #codes = new Map<string, Promise<LookupCodeListJson>>();

  async lookups(enterpriseId: Id, type: string): Promise<LookupOption[]> {
    const key = String(enterpriseId);
    let codes = this.#codes.get(key);
    if (!codes)
      this.#codes.set(
        key,
        (codes = firstValueFrom(this.#configuration.getDataForRegister(enterpriseId, 'lookup_codes', 'list'))),
      );
    return this.#configuration.getFilteredLookupCodes((await codes)[type]);
  }

  userTypes(enterpriseId: Id): Promise<Partial<Record<string, UserTypeOption[]>>> {
    return this.#files.getDynamicJson(enterpriseId, 'user_types', 'list');
  }

  async home(enterpriseId: Id): Promise<EnterpriseTile | undefined> {
    return (await firstValueFrom(this.#enterprises.get(enterpriseId)))[0];
  }

  /** Whether everybody needs the enterprise's referral code, fans included. */
  async isByInvitation(home: EnterpriseTile | undefined): Promise<boolean> {
    if (!home) return false;
    return isByInvitation(
      home,
      await firstValueFrom(this.#enterprises.getDefaultviewData(home._id, 'default_ui_settings')),
    );
  }

  /** The sports that an enterprise plays. */
  async sports(enterpriseId: Id): Promise<SportOption[]> {
    const sports = await this.#files.getDynamicJsonByPath<PublishedSport[]>(
      `assets/enterprises/${enterpriseId}/sports/`,
      'sports.json',
    );
    return sports.map(({ _id, NAME, sport }) => {
      const name = NAME ?? sport.display_name;
      return { ID: _id, NAME: name, _id, sport_id: _id, sport_name: name };
    });
  }

  register(registration: object): Promise<{ enterprise_name: string }> {
    return this.#rest.write('POST', 'api/v1/users?action=Register', registration, { signedIn: false, adds: true });
  }

  /** A person who has signed in asks for a user type. */
  applyForType(request: {
    user_type_id: number;
    referral_code: string;
    sports: readonly SportOption[];
    height?: number;
    weight?: number;
  }): Promise<object> {
    return this.#requests.create(request);
  }
}
