import { inject, Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import { userProfile, type ShownProfile } from '../../../domain/admin/users/user-profile.ts';
import type { UserTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import type { ProfileViewEntry } from '../../../domain/social/profiles/profile-sections.ts';
import { AuthService } from '../rest/auth-service.ts';
import { Collections } from '../rest/collections.ts';
import { queryText, type QueryPart } from '../rest/query-text.ts';

@Injectable({ providedIn: 'root' })
export class MyProfileService {
  readonly #profiles = inject(Collections).of<ShownProfile>(userProfile);
  readonly #rest = inject(AuthService);

  /** The signed-in person has changed their profile. */
  readonly changed = new Subject<void>();

  get(userProfileId: number | string): Promise<ShownProfile> {
    return this.#profiles.get(userProfileId, [], true);
  }

  /** Only what is stored of them, for what shows their name and picture. */
  getBrief(userProfileId: number | string): Promise<ShownProfile> {
    return this.#profiles.get(userProfileId, [['brief', 'true']], true);
  }

  /** The user types that the person has asked for and nobody has decided about. */
  async openTypeRequests(userProfileId: number): Promise<number[]> {
    const { rows } = await this.#list<UserTypeRegistration>('userrolesandtypeshistory', [
      ['user_profile_id', userProfileId],
      ['status', 'REQUESTED'],
    ]);
    return rows.map(({ user_type_id }) => user_type_id);
  }

  viewProfileviewconfigurations(enterpriseId: number | string, userProfileId: number | string) {
    return this.#list<ProfileViewEntry>('profileviewconfigurations', [
      ['enterprise.enterprise_id', enterpriseId],
      ['user_profile.user_profile_id', userProfileId],
      ['is_enabled', 'true'],
    ]);
  }

  /** The enterprise's entries, also the disabled ones. */
  profileViewEntries(enterpriseId: number) {
    return this.#list<ProfileViewEntry>('profileviewconfigurations', [['enterprise.enterprise_id', enterpriseId]]);
  }

  /** All of a person's active registrations in one reply. */
  viewEventRegData<Row>(userProfileId: number | string) {
    return this.#list<Row>('eventregistrations', [
      ['user_profile.user_profile_id', userProfileId],
      ['registration_status.lookup_name', 'ACTIVE'],
    ]);
  }

  #list<Row>(path: string, query: readonly QueryPart[]): Promise<ListReply<Row>> {
    return this.#rest.read(`api/v1/${path}?${queryText([['type', 'list'], ...query])}`, { fresh: true });
  }
}
