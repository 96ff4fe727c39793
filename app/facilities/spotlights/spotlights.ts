import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  spotlight,
  type FacilityImageOption,
  type FacilitySpotlight,
  type SpotlightTranslation,
} from '../../../domain/facilities/spotlights/spotlight.ts';
import { isOn, type Acted } from '../../framework/actions/presets.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { Options } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { languageField } from '../../framework/lines/language-field.ts';
import { FacilitySpotlightService } from './spotlight-service.ts';

type Context = FormContext<FacilitySpotlight>;

export const screenPreview = () => import('./screen-preview.component.ts').then((file) => file.ScreenPreviewComponent);

export const enableSwitch = <T extends Acted>(): RecordAction<T> => ({
  toast: (one) => `COMMON_TOAST_MESSAGES.TOAST_RECORD_IS_${isOn(one) ? 'DISABLED' : 'ENABLED'}`,
  sheet: { label: (one) => `COMMON_BUTTONS.BUTTON_${isOn(one) ? 'DISABLE' : 'ENABLE'}` },
});

async function existingImages({ values }: Context): Promise<Options> {
  if (!values.facility) return [];
  const ownPicture = inject(TranslateService).instant('FACILITIES.PICTURE') as string;
  const images = await inject(FacilitySpotlightService).getFacilityImages(values.facility.facility_id);
  return images.map((one) => ({ ...one, NAME: one.original_name ?? ownPicture }));
}

const takesExisting = ({ values }: Context) => !!values['$existing'];
const chosenImage = ({ chosen }: Context) => chosen<FacilityImageOption>('$image');

const translations = lineTable<SpotlightTranslation, FacilitySpotlight>({
  label: 'COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS',
  name: 'LINES.TRANSLATION',
  ids: { VIEW: {} },
  phone: ['language', 'display_name', 'is_enabled'],
  start: ({ values, record }) => ({
    screen_display_name: values.screen_display_name || record?.screen_display_name,
    title: record?.title,
  }),
  fields: {
    language: { ...languageField(), fixed: ['edit'] },
    screen_display_name: { label: 'FACILITY_SPOTLIGHT.SCREEN_NAME', locked: true },
    display_name: { label: 'FACILITY_SPOTLIGHT.TRANSLATED_NAME' },
    title: { label: 'NEW_VARIABLES.TITLE' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
});

export const spotlights = kind(spotlight, {
  title: 'FACILITY_SPOTLIGHT.FACILITY_SPOTLIGHTS',
  recordTitle: 'FACILITY_SPOTLIGHT.FACILITY_SPOTLIGHT',
  base: '/screens/facilityspotlight',
  paths: { list: '/screens/facilityspotlight/list' },
  module: 'screens',
  fields: {
    facility: { label: 'NEW_VARIABLES.FACILITY_NAME', clears: ['$image'] },
    screen_display_name: { label: 'FACILITY_SPOTLIGHT.SCREEN_NAME' },
    title: { label: 'NEW_VARIABLES.TITLE' },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    $existing: { label: 'FACILITY_SPOTLIGHT.EXISTING_IMAGE', control: 'check', wide: true, in: ['create', 'edit'] },
    $image: {
      label: 'FACILITY_SPOTLIGHT.EXISTING_IMAGES',
      control: 'select',
      in: ['create', 'edit'],
      when: takesExisting,
      dependsOn: ['facility'],
      options: existingImages,
      send: (context) => ({
        image_path: chosenImage(context)?.image_path ?? '',
        image_name: chosenImage(context)?.image_name ?? '',
      }),
    },
    $preview: {
      label: 'FACILITIES.PICTURE',
      control: screenPreview,
      in: ['create', 'edit'],
      when: takesExisting,
      derive: chosenImage,
    },
    image_path: {
      label: 'FACILITIES.PICTURE',
      frame: 'free',
      when: (context) => (context.mode === 'view' ? !!context.values.image_name : !takesExisting(context)),
    },
    language_translations: {
      ...translations,
      // An entry records the name that it translates.
      locked: ({ mode, values }) => mode === 'create' && !values.screen_display_name,
      missing: 'FACILITY_SPOTLIGHT.NAME_FIRST',
    },
  },
  sortsSheet: true,
  actions: { CHECKBOX: enableSwitch(), EDIT: {}, VIEW: {} },
  list: {
    columns: 'getAnimalSpotlightColumnHeaders',
    links: ['facility.facility_name'],
    lines: ['title', ['facility.facility_name', 'screen_display_name']],
    picture: ({ image_path, image_name }) => image_name && `${image_path}/${image_name}`,
  },
  create: {},
  edit: { title: ({ screen_display_name }) => screen_display_name },
  view: {},
});
