import { typeWordOf } from '../sites/facility-type.ts';
import type { FacilityFeature, FloorsData } from '../sites/floors-data.ts';

/** Facilities of this type, with or without a code before it, are animals: they have no main card. */
const ANIMAL_TYPE = 'Animal';
/** The enterprise of an animal while none is selected. */
export const FALLBACK_ENTERPRISE = '1';

const MOST_SIMILAR = 3;

export const isAnimal = ({ properties }: FacilityFeature): boolean =>
  typeWordOf(properties.facilityType) === ANIMAL_TYPE;

function byName(a: FacilityFeature, b: FacilityFeature): number {
  const [first, second] = [a.properties.facilityName.toLowerCase(), b.properties.facilityName.toLowerCase()];
  return first < second ? -1 : Number(first > second);
}

/** The first few others of the same type, floor by floor in the order of their names. */
export const similarTo = ({ properties: shown }: FacilityFeature, { floorsData }: FloorsData): FacilityFeature[] =>
  floorsData
    .flatMap(({ features }) => features.toSorted(byName))
    .filter(({ properties: one }) => one.facilityType === shown.facilityType && one.facilityName !== shown.facilityName)
    .slice(0, MOST_SIMILAR);

/** Folder and name of the first visual that is a picture, or else of the facility's own picture. */
export function headerPictureOf({ visuals, properties }: FacilityFeature): readonly [string, string] | undefined {
  const visual = visuals?.find(({ visual_file_type }) => visual_file_type === 'IMAGE');
  if (visual?.visual_file_path) return [visual.visual_file_path, visual.visual_file_name];
  const { facilityImageFilePath: path, facilityImageFileName: name } = properties;
  return path && name ? [path, name] : undefined;
}
