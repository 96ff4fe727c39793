/*
 * Declares the floor plan and media sections of a facility's form. The floor plan switch governs
 * the first section: its files and zoom levels appear only while it is on, and the files are then
 * required. The media fields stand on their own and are left out of the view when the record has
 * nothing for them. The upload fields share one control through `upload`, which each field refines
 * with its own limits and texts.
 */
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { LARGEST_FLOOR_FILE } from '../../../domain/facilities/sites/floor-files.ts';
import { LARGEST_MEDIA } from '../../../domain/media/media-kind.ts';
import { MEDIA_TYPES } from '../../framework/files/media-refusal.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField, KindLayout } from '../../framework/forms/form-declaration.ts';
import { inSection } from '../../framework/kinds/in-section.ts';

type Field = KindField<Facility>;

/**
 * The fields that are put back to their stored paths when the plan is switched on. A new upload of
 * the plan belongs in this list too, or a file chosen before switching off would survive.
 */
const PLAN_FILES = [
  'floor_image_file_path',
  'meta_data_file_path',
  'nav_path_file_path',
  'boundaries_file_path',
] as const;

/**
 * Reads the current form values, not the saved record, so the fields follow the switch at once.
 */
const hasPlan = ({ values }: FormContext<Facility>) => !!values.is_floor_plan_available;
/** Forms always ask; the view shows only what is there. */
const unlessEmpty =
  (name: keyof Facility) =>
  ({ mode, values }: FormContext<Facility>) =>
    mode !== 'view' || !![values[name]].flat()[0];

/**
 * `more` is spread last, so a field can override whatever is set here.
 */
const upload = (label: string, accept: string, more: Partial<Field>): Field => ({
  label,
  accept,
  // The dynamic import keeps the component out of the code that loads with these declarations.
  control: () => import('./site-file.component.ts').then((file) => file.SiteFileComponent),
  readsItself: true,
  ...more,
});
const ofPlan = { when: hasPlan, required: true };
/**
 * The size limit is for the three JSON files; the floor image takes `ofPlan` without it.
 */
const floorFile = { ...ofPlan, maxSize: LARGEST_FLOOR_FILE };

export const mediaFields: KindLayout<Facility> = {
  ...inSection<Facility>('FACILITIES.FLOOR_PLAN', {
    is_floor_plan_available: {
      label: 'FACILITIES.HAS_FLOOR_PLAN',
      wide: true,
      when: unlessEmpty('is_floor_plan_available'),
      // Each time it is switched on, the uploads start from what is stored.
      changed: (context) =>
        hasPlan(context) ? Object.fromEntries(PLAN_FILES.map((name) => [name, context.record?.[name]])) : undefined,
    },
    meta_data_file_path: upload('FACILITIES.FLOOR_META_DATA', 'json', floorFile),
    nav_path_file_path: upload('FACILITIES.NAVIGATION_PATH_JSON', 'json', floorFile),
    boundaries_file_path: upload('FACILITIES.PATH_BOUNDARIES_JSON', 'json', floorFile),
    floor_image_file_path: upload('FACILITIES.FLOOR_IMAGE', MEDIA_TYPES.IMAGE, {
      ...ofPlan,
      wide: true,
      inputs: { button: 'FACILITIES.UPLOAD_FLOOR_IMAGE' },
    }),
    'floor_plan_details.start_zoom': { label: 'FACILITIES.START_ZOOM', when: hasPlan },
    'floor_plan_details.final_zoom': {
      label: 'FACILITIES.FINAL_ZOOM',
      when: hasPlan,
      // The final zoom can't be below the start zoom: a start of 3 gives a minimum of 3, while an
      // empty or zero start gives 1.
      min: ({ values }) => values.floor_plan_details?.start_zoom || 1,
    },
  }),
  ...inSection<Facility>('FACILITIES.MEDIA', {
    // A building's picture is under its floors on the map, so it is not cut.
    facility_image_file_path: upload('FACILITIES.PICTURE', MEDIA_TYPES.IMAGE, {
      when: unlessEmpty('facility_image_file_name'),
      wide: true,
    }),
    visuals: {
      label: 'FACILITIES.VISUALS',
      // Missing from the create form, because `in` names only edit and view.
      control: () => import('./facility-visuals.component.ts').then((file) => file.FacilityVisualsComponent),
      in: ['edit', 'view'],
      when: unlessEmpty('visuals'),
      wide: true,
    },
    degree360_file_path: upload('FACILITIES.360_DEGREE_VIEW', `${MEDIA_TYPES.VIDEO},${MEDIA_TYPES.IMAGE}`, {
      when: unlessEmpty('degree360_file_name'),
      maxSize: LARGEST_MEDIA.VIDEO,
      inputs: { button: 'FACILITIES.UPLOAD_VIDEO' },
      wide: true,
    }),
    degree360_created_at: {
      label: 'FACILITIES.360_DEGREE_VIEW_CREATED_AT',
      when: unlessEmpty('degree360_created_at'),
    },
  }),
};
