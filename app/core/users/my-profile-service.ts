import { inject, Injectable } from '@angular/core';
import { userProfile, type UserProfile } from '../../../domain/users/user-profile.ts';
import { Collections } from '../rest/collections.ts';

/** A person's profile with the picture that the person has chosen. */
export type ShownProfile = UserProfile & { user_image_path?: string; user_image_name?: string };

@Injectable({ providedIn: 'root' })
export class MyProfileService {
  readonly #profiles = inject(Collections).of<ShownProfile>(userProfile);

  get(userProfileId: number | string): Promise<ShownProfile> {
    return this.#profiles.get(userProfileId, [], true);
  }
}
