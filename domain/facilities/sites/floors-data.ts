import type { EnterpriseRef } from '../../records/references.ts';
import { translationFor, type FacilityContentBlock } from './facility-content.ts';
import { FIRST_TYPE_COLOR, typeWordOf, type FacilityType } from './facility-type.ts';
import type { Facility, FloorPlanDetails } from './facility.ts';
import { isLatLng, type LatLng, type Position } from './floor-files.ts';
import { PLACE_ICON } from './ui-icon.ts';

export interface Point {
  type: 'Point';
  coordinates: Position;
}

/** A facility as the map, the phone's lists and the details page read it. */
export interface FacilityFeature extends Pick<
  Facility,
  '_id' | 'parent_facility_hierarchy' | 'floor_plan_facilityObj' | 'address' | 'notes' | 'settings' | 'contact_details'
> {
  type: 'Feature';
  /** Both are the record's id. */
  facilityId: number;
  fleetId: number;
  /** By language code. */
  name: Record<string, string>;
  is_transactable: boolean;
  is_special: boolean;
  parentchild: boolean;
  fleetStatus: string;
  geometry: Point;
  visuals: NonNullable<Facility['visuals']>;
  /** The 360-degree view, relative to the asset base. */
  degree360?: string;
  properties: {
    /** The facility's code. */
    facilityId: string;
    facilityName: string;
    facilityType: string;
    facilityTypeDisplayName: string;
    enterpriseId: number;
    /** The floor's name, which is the same in all languages, and how it is shown. */
    level: string;
    levelDisplay: string;
    special: 'true' | 'false';
    iconName?: string;
    iconcolor: string;
    FacilityTypeBackgroundColor: string;
    facilityImageFilePath?: string;
    facilityImageFileName?: string;
    custom_content_blocks: FacilityContentBlock[];
  };
}

export interface FloorFacility {
  _id: number;
  facility_name: string;
  enterprise: EnterpriseRef;
  floor_plan_facilityObj: number;
  floor_plan_details: FloorPlanDetails;
  geometry: Point;
  features: FacilityFeature[];
}

/** A building's published file. */
export interface FloorsData extends Pick<
  Facility,
  '_id' | 'facility_name' | 'facility_code' | 'facility_image_file_path' | 'facility_image_file_name'
> {
  /** Its name in the file's language. */
  displayName?: string;
  floorsData: FloorFacility[];
}

export const pointAt = ([latitude, longitude]: LatLng): Point => ({
  type: 'Point',
  coordinates: [longitude, latitude],
});

export const nameIn = (feature: Pick<FacilityFeature, 'name' | 'properties'>, language: string): string =>
  feature.name?.[language] || feature.properties.facilityName;

export const whereaboutsOf = ({ properties, address }: FacilityFeature, showsCity: boolean): string =>
  [properties.levelDisplay, showsCity && address?.city].filter(Boolean).join(' · ');

/** A facility's display name by language code, as far as it is translated. */
export const namesOf = ({ language_translations = [] }: Facility): Record<string, string> =>
  Object.fromEntries(
    language_translations
      .filter(({ is_enabled, block_id }) => is_enabled && !block_id)
      .map(({ language, display_name }) => [language.language_code, display_name]),
  );

const ESCAPED: Readonly<Record<string, string>> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };

/** Translations are plain texts that take the place of markup. */
export const paragraphsOf = (texts: readonly (string | undefined)[]): string =>
  texts.map((text) => (text ? `<p>${text.replace(/[&<>]/g, (sign) => ESCAPED[sign]!)}</p>` : '')).join('');

const markupOf = (translation: ReturnType<typeof translationFor>): string =>
  paragraphsOf([translation?.description, ...(translation?.descriptions ?? []).map((one) => one.block_description)]);

const blocksIn = ({ custom_content_blocks = [], language_translations }: Facility, language: string) =>
  custom_content_blocks.map((block) => ({
    ...block,
    block_name: translationFor(language_translations, language, block.block_id)?.display_name ?? block.block_name,
    block_content: block.block_content?.map((entry) => {
      const translated = translationFor(language_translations, language, block.block_id, entry.block_content_id);
      return {
        ...entry,
        block_content_title: translated?.display_name ?? entry.block_content_title,
        html_content: markupOf(translated) || entry.html_content,
      };
    }),
  }));

const FREE = '#00FF00';

/** Nothing for a facility without coordinates, which no map can show. Outside floor plans it has no floor. */
export function featureOf(
  one: Facility,
  floor: Facility | undefined,
  type: FacilityType | undefined,
  language: string,
): FacilityFeature | undefined {
  const point = one.address?.geo_coordinates;
  if (!isLatLng(point)) return undefined;
  const { is_special = false, is_transactable = false } = one.settings ?? {};
  const { facility_type_name } = one.facility_type;
  const colour = type?.facility_type_background_color || FIRST_TYPE_COLOR;
  // The file is public: it tells how to reach the facility, not who looks after it.
  const { email, phone_country_code, phone, phone_extn } = one.contact_details ?? {};
  return {
    type: 'Feature',
    _id: one._id,
    facilityId: one._id,
    fleetId: one._id,
    name: namesOf(one),
    parent_facility_hierarchy: one.parent_facility_hierarchy,
    floor_plan_facilityObj: floor?._id,
    is_transactable,
    is_special,
    parentchild: is_transactable,
    fleetStatus: one.status.lookup_name,
    geometry: pointAt(point),
    address: one.address,
    contact_details: { email, phone_country_code, phone, phone_extn },
    notes: markupOf(translationFor(one.language_translations, language)) || one.notes,
    settings: one.settings,
    visuals: (one.visuals ?? []).map(({ original_name: _, ...visual }) => visual),
    degree360: one.degree360_file_name ? `${one.degree360_file_path}/${one.degree360_file_name}` : undefined,
    properties: {
      facilityId: one.facility_code,
      facilityName: one.facility_name,
      facilityType: facility_type_name,
      facilityTypeDisplayName: type?.facility_type_display_name ?? typeWordOf(facility_type_name),
      enterpriseId: one.enterprise.enterprise_id,
      level: floor?.facility_name ?? '',
      levelDisplay: floor ? (namesOf(floor)[language] ?? floor.facility_display_name) : '',
      special: is_special ? 'true' : 'false',
      // The map hides a marker without an icon, and no way starts or stops there.
      iconName: one.facility_icon_file_name || type?.facility_type_icon || PLACE_ICON,
      iconcolor: is_transactable ? FREE : colour,
      FacilityTypeBackgroundColor: colour,
      facilityImageFilePath: one.facility_image_file_path,
      facilityImageFileName: one.facility_image_file_name,
      custom_content_blocks: blocksIn(one, language),
    },
  };
}

/** Where someone can start from to reach the named facility: floor by floor, all others. */
export const startingPointsOf = ({ floorsData }: FloorsData, destination: string | null | undefined) =>
  floorsData.flatMap(({ features }) => features).filter(({ properties }) => properties.facilityName !== destination);
