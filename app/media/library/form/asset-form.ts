import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { assetTypeOf } from '../../../../domain/media/asset-rules.ts';
import type { DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import type { LookupRef } from '../../../../domain/records/references.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { enterpriseLookups } from '../../../framework/field-groups/field-group.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { FormDeclaration, KindField, KindLayout } from '../../../framework/forms/form-declaration.ts';
import { storedChoice } from '../../../framework/forms/stored-choice.ts';
import { priceTable } from './price-table.ts';
import { filterTypesOf, tagFields } from './tag-fields.ts';

type Context = FormContext<DigitalAsset>;

const FILES = 'DIGITAL_ASSETS.FILES';
const ACCESS = 'DIGITAL_ASSETS.ACCESS';

const isExternal = ({ values }: Context) => !!values.is_external_source;

const fileSlot = (label: string): KindField<DigitalAsset> => ({
  label,
  section: FILES,
  control: () => import('./asset-file.component.ts').then((file) => file.AssetFileComponent),
  wide: true,
});

async function timeZones(context: Context) {
  const zones = await enterpriseLookups('TIME_ZONES')(context);
  return zones.map((zone) => ({ ...zone, NAME: `${zone.NAME} - ${zone.description}` }));
}
const storedZone = ({ ID, NAME, ...zone }: { ID: number | string; NAME: string; description?: string }) => ({
  ...(storedChoice({ ID, NAME, ...zone }, 'lookup') as LookupRef),
  description: zone.description,
});

export const assetFields: KindLayout<DigitalAsset> = {
  digital_asset_type: {
    label: 'DIGITAL_ASSETS.DIGITAL_ASSET_TYPE',
    clears: ['digital_asset_details.file_path', 'digital_asset_details.preview_file_path', '$poster'],
  },
  title: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
  is_published: { label: 'COMMON_BUTTONS.BUTTON_PUBLISH' },
  'digital_asset_details.description': { label: 'COMMON_FIELDS.DESCRIPTION' },

  is_external_source: { label: 'DIGITAL_ASSETS.EXTERNAL_SOURCE', section: FILES },
  asset_url: { label: 'DIGITAL_ASSETS.ASSET_URL', section: FILES, when: isExternal, wide: true },
  'digital_asset_details.file_path': {
    ...fileSlot('DIGITAL_ASSETS.UPLOAD'),
    when: (context) => !!assetTypeOf(context.values) && !isExternal(context),
    required: true,
    inputs: { isMain: true },
  },
  'digital_asset_details.preview_file_path': {
    ...fileSlot('DIGITAL_ASSETS.UPLOAD_PREVIEW'),
    when: ({ values }) => !!assetTypeOf(values),
  },

  ...tagFields,

  access_type: {
    label: 'DIGITAL_ASSETS.ACCESS_TYPE',
    section: ACCESS,
    required: true,
  },
  access_roles: {
    label: 'DIGITAL_ASSETS.ACCESS_ROLES',
    section: ACCESS,
    when: ({ values }) => values.access_type === 'ROLES',
  },
  is_viewable: { label: 'DIGITAL_ASSETS.IS_VIEWABLE', section: ACCESS },
  is_downloadable: {
    label: 'DIGITAL_ASSETS.IS_DOWNLOADABLE',
    section: ACCESS,
    when: (context) => !isExternal(context),
  },
  time_zone: {
    label: 'DIGITAL_ASSETS.PRICE_ZONE',
    section: ACCESS,
    control: 'search',
    options: timeZones,
    store: storedZone,
  },
  download_price_details: {
    ...priceTable('COMMON_BLOCK_TITLES.DOWNLOAD_PRICE_DETAILS', { add: 'exampleModal1', update: 'exampleModal2' }),
    when: (context) => !!context.values.is_downloadable && !isExternal(context),
  },
  view_price_details: {
    ...priceTable('COMMON_BLOCK_TITLES.VIEW_PRICE_DETAILS', {
      add: 'exampleModal3',
      update: 'exampleModal4',
      ended: 'exampleModal5',
    }),
    when: ({ values }) => !!values.is_viewable,
  },
};

/** A new asset starts with the type in the page's query, and every asset with the person's zone until it has one. */
async function start(context: Context) {
  const { record } = context;
  const wanted = inject(ActivatedRoute).snapshot.queryParams['assettype'] as string | undefined;
  const own = inject(DatesService).getLoginUserTimeZoneDateFormat();
  const [types, zones] = await Promise.all([enterpriseLookups('DIGITAL_ASSET_TYPES')(context), timeZones(context)]);
  const type = types.find(({ lookup_name }) => lookup_name === wanted);
  const zone = zones.find(({ lookup_name }) => lookup_name === own.timeZoneCode);
  return {
    ...(!record && type && { digital_asset_type: storedChoice(type, 'lookup') }),
    access_type: record?.access_type ?? 'EVERYBODY',
    time_zone: record?.time_zone ?? (zone && storedZone(zone)),
    $filterTypes: filterTypesOf(record),
  };
}

export const assetForm: FormDeclaration<DigitalAsset> = {
  start,
  // A type that an administrator has added has no file slots.
  rules: [(context) => (assetTypeOf(context.values) || isExternal(context) ? undefined : 'DIGITAL_ASSETS.NEEDS_URL')],
  files: (context): Record<string, Blob> => {
    const poster = context.values['$poster'];
    return poster instanceof Blob && !isExternal(context) ? { digitalAssetPoster: poster } : {};
  },
  codes: { WRONG_KIND: 'COMMON_STATUS_CODES.2066' },
};
