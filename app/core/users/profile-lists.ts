import { InjectionToken, type Type } from '@angular/core';
import type { SectionKey } from '../../../domain/social/profiles/profile-sections.ts';

/** The `data` input of a list inside a profile. Without `scroll` it shows its first few rows only. */
export interface ProfileListData {
  readonly userId: number;
  readonly enterpriseId: number;
  readonly draft: boolean;
  readonly scroll: boolean;
}

export type ProfileLists = { readonly [section in SectionKey]?: () => Promise<Type<unknown>> };

/** The lists that the areas bring to the sections of a profile. */
export const PROFILE_LISTS = new InjectionToken<ProfileLists>('profile lists');
