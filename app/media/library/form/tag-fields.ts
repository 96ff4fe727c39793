import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TAG_KEYS, tagName, tagSpecs, type TagKey } from '../../../../domain/media/asset-tags.ts';
import type { DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import { referenceTo } from '../../../../domain/records/reference-values.ts';
import type { SportRecord } from '../../../../domain/sports/teams/sports-index.ts';
import { isDefaultTournament } from '../../../../domain/sports/tournaments/tournament.ts';
import { EnterpriseLook } from '../../../core/configuration/enterprise-look.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { KindField, KindLayout } from '../../../framework/forms/form-declaration.ts';
import { DigitalAssetsService } from '../digital-assets-service.ts';

const section = 'DIGITAL_ASSETS.TAGS';
const tagLabel = (key: TagKey) => `DIGITAL_ASSETS.TAG_${key.toUpperCase()}`;
/** The platform edits the assets of other enterprises too. */
const ownerOf = ({ record, enterprise }: FormContext<DigitalAsset>) => (record?.enterprise ?? enterprise).enterprise_id;

/** The ids of the filter types of which an asset has tags. */
export const filterTypesOf = (asset?: DigitalAsset): string[] =>
  TAG_KEYS.filter((key) => asset?.related_type?.[key]?.length).map((key) => key.toUpperCase());

async function filterOptions(context: FormContext<DigitalAsset>) {
  const texts = inject(TranslateService);
  const offered = await inject(DigitalAssetsService).getDigitalAssetFilterTypes(ownerOf(context));
  const ids = [...offered.map(({ ID }) => ID), ...filterTypesOf(context.record)];
  return TAG_KEYS.map((key) => ({ ID: key.toUpperCase(), NAME: texts.instant(tagLabel(key)) as string })).filter(
    ({ ID }) => ids.includes(ID),
  );
}

/** The sports that the enterprise plays, of all that the platform knows. */
async function playedSports(context: FormContext<DigitalAsset>) {
  const folder = `${ownerOf(context)}/sports`;
  const sports = await inject(EnterpriseLook).getJsonData<SportRecord[]>(folder, 'sports.json');
  return sports.map(({ _id, sport }) => ({
    ID: _id,
    NAME: String(sport['display_name']),
    display_name: sport['display_name'],
  }));
}

async function find(key: TagKey, text: string, context: FormContext<DigitalAsset>) {
  const options = await inject(DigitalAssetsService).getSelectedTypeNames(key, ownerOf(context), text);
  const spec = tagSpecs[`related_type.${key}`];
  return options
    .filter(({ NAME }) => key !== 'tournament' || !isDefaultTournament({ tournament_name: NAME }))
    .map((option) => ({ ...option, NAME: tagName(referenceTo(spec, option)) || option.NAME, foundBy: text }));
}

const picker = (key: TagKey): KindField<DigitalAsset> => ({
  label: tagLabel(key),
  section,
  when: ({ values }) => !!(values['$filterTypes'] as string[] | null)?.includes(key.toUpperCase()),
  ...(key === 'sport'
    ? { options: playedSports }
    : { options: (context) => find(key, '', context), find: (text, context) => find(key, text, context) }),
});

/** The choice of filter types, and a picker for each chosen one. */
export const tagFields: KindLayout<DigitalAsset> = {
  $filterTypes: {
    label: 'DIGITAL_ASSETS.FILTER_TYPES',
    section,
    control: 'multi',
    wide: true,
    options: filterOptions,
    // The pickers add to this, so the tags of a type that was dropped go too.
    send: () => ({ related_type: {} }),
  },
  ...Object.fromEntries(TAG_KEYS.map((key) => [`related_type.${key}`, picker(key)])),
};
