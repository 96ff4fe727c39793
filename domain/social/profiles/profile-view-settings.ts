/*
 * Describes how an enterprise's profile entries are stored and which values their fields take. A
 * stored entry extends the plain one, so it can be handed to `enabledSections` as it is.
 */
import { flag, lines, lookup, number, object } from '../../records/fields.ts';
import type { SettingsCore } from '../../records/record-core.ts';
import type { LookupRef } from '../../records/references.ts';
import type { ProfileViewEntry } from './profile-sections.ts';

/** A page that has a section on people's profiles, as its settings store it. */
export interface ProfileViewSetting extends ProfileViewEntry {
  readonly application: LookupRef;
  readonly page: { readonly page_id: number; readonly page_name: string };
  readonly page_value: string;
}
export interface ProfileViews {
  entries: ProfileViewSetting[];
}

/**
 * Places run from 0 to 999 and are unique among the entries, so that two pages don't compete for
 * one place.
 */
export const profileViewsCore: SettingsCore<ProfileViews> = {
  fields: {
    entries: lines<ProfileViewSetting>({
      fields: {
        application: lookup('APPLICATION_NAMES', { required: true }),
        page: object({ required: true }),
        display_sequence: number({ required: true, min: 0, max: 999 }),
        is_enabled: flag(true),
      },
      unique: ['display_sequence'],
    }),
  },
};
