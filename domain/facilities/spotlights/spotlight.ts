import { flag, image, lines, number, reference, richText, text, unstored } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, TenantRecord } from '../../records/references.ts';
import type { Facility } from '../sites/facility.ts';

export interface SpotlightTranslation extends Pick<LanguageTranslationEntry, '_id' | 'language' | 'is_enabled'> {
  /** The screen's name when the entry was added. */
  screen_display_name?: string;
  display_name: string;
  title: string;
  description?: string;
}

/** One screen of a facility's guided walk. */
export interface FacilitySpotlight extends TenantRecord {
  /** Never changes. */
  facility: { facility_id: number; facility_name: string };
  screen_display_name: string;
  title: string;
  description?: string;
  image_path?: string;
  image_name?: string;
  is_enabled: boolean;
  language_translations?: SpotlightTranslation[];
  /** In requests: the path of a picture of the facility to copy. */
  existing_image?: string;
}

export interface FacilityImageOption {
  ID: number;
  /** Relative to the asset base. */
  imageUrl: string;
  image_path: string;
  image_name: string;
  /** As it was uploaded; the facility's own picture has none. */
  original_name?: string;
}

/** The facility's picture, then those among its visuals. */
export function imagesOf(one: Facility): FacilityImageOption[] {
  const pictures = (one.visuals ?? []).filter(({ visual_file_type }) => visual_file_type === 'IMAGE');
  return [
    [one.facility_image_file_path, one.facility_image_file_name],
    ...pictures.map((visual) => [visual.visual_file_path, visual.visual_file_name, visual.original_name]),
  ].flatMap(([image_path, image_name, original_name], i) =>
    image_path && image_name
      ? [{ ID: i + 1, imageUrl: `${image_path}/${image_name}`, image_path, image_name, original_name }]
      : [],
  );
}

export const translationSpecs = {
  'language.language_id': number({ required: true }),
  'language.language_name': text({ required: true, max: 40 }),
  'language.language_code': text({ required: true, max: 10 }),
  display_name: text({ required: true, max: 80 }),
  description: text({ max: 2000 }),
  is_enabled: flag(true),
};

export const spotlight = core<FacilitySpotlight>({
  path: 'facilityspotlights',
  page: 'FACILITY_SPOTLIGHT',
  json: 'FacilitySpotlightData',
  display: 'screen_display_name',
  search: ['screen_display_name', 'title', 'facility.facility_name'],
  fields: {
    facility: reference('facilities', { id: 'facility_id', copy: ['facility_name'], required: true, fixed: 'kept' }),
    screen_display_name: text({ required: true, max: 80 }),
    title: text({ required: true, max: 120 }),
    description: richText(),
    existing_image: unstored(),
    image_path: image('image', 'image_name', { public: true }),
    is_enabled: flag(true),
    language_translations: lines<SpotlightTranslation>({
      removed: 'deleted_translation_ids',
      unique: ['language.language_id', 'screen_display_name'],
      fields: {
        ...translationSpecs,
        screen_display_name: text({ max: 80 }),
        title: text({ required: true, max: 120 }),
      },
    }),
  },
  indexed: ['screen_display_name', 'facility.facility_id', 'facility.facility_name'],
});
