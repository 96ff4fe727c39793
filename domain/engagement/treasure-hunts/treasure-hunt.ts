import {
  boundariesFault,
  LARGEST_FLOOR_FILE,
  metaDataFault,
  networkFault,
} from '../../facilities/sites/floor-files.ts';
import { translationSpecs } from '../../facilities/spotlights/spotlight.ts';
import { addressSpecs } from '../../records/contact-specs.ts';
import { datetime, file, flag, image, lines, number, object, person, reference, text } from '../../records/fields.ts';
import { END_BEFORE_START, endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';
import type { Write } from '../../records/rules.ts';
import { huntStatus, mayExtendHunt, type HuntStatus } from './hunt-status.ts';

export interface Circle {
  /** Latitude, then longitude. */
  geo_coordinates: [number, number];
  radius_meters: number;
}

export interface TextTranslation extends Pick<LanguageTranslationEntry, '_id' | 'language' | 'is_enabled'> {
  display_name: string;
  description?: string;
}
export interface HuntTranslation extends TextTranslation {
  /** The hunt's display name when the entry was added. */
  treasure_hunt_display_name?: string;
}

/** A timed game along a chain of clues. */
export interface TreasureHunt extends TenantRecord {
  name: string;
  display_name: string;
  description?: string;
  organizer: { user_profile_id: number; f_name: string; l_name: string };
  start_datetime: string;
  end_datetime: string;
  /** Without one, the leaderboard lists every finished run. */
  leaderboard_user_count?: number | null;
  initial_clue_id?: number | null;
  initial_clue_name?: string | null;
  /** The welcome screen's picture. */
  image_path?: string;
  image_name?: string;
  language_translations?: HuntTranslation[];

  facility: { facility_id: number; facility_name: string };
  latitude?: number | null;
  longitude?: number | null;
  radius_meters?: number | null;
  address?: {
    address_line1?: string;
    address_line2?: string;
    city?: string;
    country?: LookupRef;
    state?: { state_id: number; state_name: string };
    ZIP?: string;
  };

  is_floor_plan_available?: boolean;
  meta_data_file_path?: string;
  meta_data_file_name?: string;
  nav_path_file_path?: string;
  nav_path_file_name?: string;
  boundaries_file_path?: string;
  boundaries_file_name?: string;

  /** On list rows only. */
  status?: HuntStatus;
}

export const LATITUDES = { min: -90, max: 90, decimals: 'point' } as const;
export const LONGITUDES = { min: -180, max: 180, decimals: 'point' } as const;
export const RADII = { min: 1, max: 100_000, decimals: true } as const;

const FLOOR_FILE = { largest: LARGEST_FLOOR_FILE } as const;

export const treasureHunt = core<TreasureHunt>({
  path: 'treasurehunts',
  page: 'TREASURE_HUNTS',
  json: 'TreasureHuntData',
  display: 'display_name',
  search: ['name', 'display_name'],
  actions: {
    EDIT: { when: (hunt, { now }) => huntStatus(hunt, now) === 'YET_TO_START' },
    extend: { when: mayExtendHunt },
  },
  fields: {
    name: text({ required: true, max: 80 }),
    display_name: text({ required: true, max: 80 }),
    description: text({ max: 2000 }),
    organizer: person({ required: true }),
    start_datetime: datetime({ required: true }),
    end_datetime: datetime({ required: true }),
    leaderboard_user_count: number({ min: 0, max: 1000 }),
    initial_clue_id: reference('treasurehuntclues', {
      flat: true,
      copy: { initial_clue_name: 'display_name' },
      required: (_hunt: Partial<TreasureHunt>, { before }: Write<TreasureHunt>) => !!before?.initial_clue_id,
    }),
    image_path: image('image', 'image_name', { public: true }),
    language_translations: lines<HuntTranslation>({
      removed: 'deleted_translation_ids',
      unique: ['language.language_id', 'treasure_hunt_display_name'],
      fields: { ...translationSpecs, treasure_hunt_display_name: text({ max: 80 }) },
    }),

    facility: reference('facilities', { id: 'facility_id', copy: ['facility_name'], required: true }),
    latitude: number(LATITUDES),
    longitude: number(LONGITUDES),
    radius_meters: number(RADII),
    address: object(),
    ...addressSpecs('address'),

    is_floor_plan_available: flag(false),
    meta_data_file_path: file('metadataJson', 'meta_data_file_name', { ...FLOOR_FILE, json: metaDataFault }),
    nav_path_file_path: file('navPathJson', 'nav_path_file_name', { ...FLOOR_FILE, json: networkFault }),
    boundaries_file_path: file('boundariesJson', 'boundaries_file_name', { ...FLOOR_FILE, json: boundariesFault }),
  },
  rules: [endsAfter('start_datetime', 'end_datetime', { text: END_BEFORE_START })],
  indexed: ['start_datetime'],
});
