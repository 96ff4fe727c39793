/*
 * Defines the record of a star, whose form also writes the first profile. Input arrives in two
 * nested parts, `star` and `starProfile`, while the same personal data at the top level is marked
 * as owned. The specs for the profile's contact fields come from the profile's own definition, so
 * both forms follow the same limits.
 */
import { statusRules } from '../../records/action-rules.ts';
import { specsIn } from '../../records/contact-specs.ts';
import { date, image, list, lookup, object, text } from '../../records/fields.ts';
import { notInFuture } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { starContactFields, starStatusFields, type StarProfile, type StarStatus } from './star-profile.ts';

/**
 * Stands both at the top level of a star and nested under `star`, so a new field needs a spec in
 * both places.
 */
export interface StarPerson {
  f_name: string;
  l_name: string;
  popular_name: string;
  date_of_birth?: string;
  gender?: LookupRef;
}

/** Somebody whom the enterprise presents in its sports area. */
export interface Star extends TenantRecord, StarPerson, StarStatus {
  /**
   * Star profiles copy this field by name through their `star_id` reference.
   */
  full_name: string;
  star_image_path?: string;
  star_image_name?: string;
}

/** A star is written and read together with its first profile. */
export interface StarWithProfile extends Star {
  star?: StarPerson;
  /**
   * Partial, because the star's form holds only some of a profile's fields. Edited and new
   * attributes travel in separate lists.
   */
  starProfile?: Partial<StarProfile> & { editedStarAttributes?: object[]; newStarAttributes?: object[] };
}

/**
 * The dotted names address the nested parts. Names, birth date and gender are checked there, and
 * so the rule against future dates names `star.date_of_birth`.
 */
export const star = core<StarWithProfile>({
  path: 'stars',
  display: 'full_name',
  search: ['full_name', 'popular_name'],
  page: 'STAR',
  json: 'starProfilesData',
  fields: {
    'star.f_name': text({ required: true, max: 60 }),
    'star.l_name': text({ required: true, max: 60 }),
    'star.popular_name': text({ required: true, max: 60 }),
    'star.date_of_birth': date(),
    'star.gender': lookup('GENDER'),
    ...specsIn('starProfile', { ...starContactFields, status: starStatusFields.status }),
    'starProfile.editedStarAttributes': list(),
    'starProfile.newStarAttributes': list(),
    ...starStatusFields,
    star_image_path: image('starProfileImage', 'star_image_name', { public: true }),
    f_name: text({ owned: true }),
    l_name: text({ owned: true }),
    popular_name: text({ owned: true }),
    date_of_birth: date({ owned: true }),
    gender: object({ owned: true }),
    full_name: text({ owned: true }),
  },
  rules: [notInFuture('star.date_of_birth')],
  indexed: ['full_name', 'popular_name', 'status.lookup_name'],
  actions: statusRules,
  tiles: {
    TOTAL_STARS: {},
    TOTAL_STARS_ACTIVE: { 'status.lookup_name': 'ACTIVE' },
    TOTAL_STARS_INACTIVE: { 'status.lookup_name': 'INACTIVE' },
  },
});
