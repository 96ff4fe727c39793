import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { priceAt } from '../../../domain/media/asset-price.ts';
import {
  assetTypeOf,
  isDownloadable,
  isOwnAsset,
  pictureOf,
  typeOfSegment,
} from '../../../domain/media/asset-rules.ts';
import { digitalAsset, type DigitalAsset } from '../../../domain/media/digital-asset.ts';
import { isPossible } from '../../../domain/records/action-rules.ts';
import { Screen } from '../../core/screen.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { linkCell } from '../../framework/table/link-cell.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { assetPaths } from './asset-paths.ts';
import { AssetReactions } from './asset-reactions.ts';
import { DigitalAssetsService } from './digital-assets-service.ts';
import { assetFields, assetForm } from './form/asset-form.ts';
import { priceText } from './price-text.ts';

type Context = PageContext<DigitalAsset>;

/** The type that a list's address names; none for the list of all assets. */
const listedType = ({ route }: Context) => typeOfSegment(route.snapshot.params['name']);
const isMobileView = ({ route }: Context) => route.snapshot.data['isMobileView'] === true;
const translated = (key: string, values?: object) => inject(TranslateService).instant(key, values) as string;

const reacting = (right: RightsField, how: 'like' | 'socialShare' | 'downloadFile'): RecordAction<DigitalAsset> => ({
  right: () => inject(AssetReactions).offers(right),
  run: (asset) => inject(AssetReactions)[how](asset),
  after: 'reload',
});
const isOwnArchived = (asset: DigitalAsset, { me }: Context) => !!asset.is_archive && isOwnAsset(asset, me);
const hasTabs = ({ can }: Context) => inject(Screen).phoneWindow() && (can('CREATE') || can('PUBLISH'));

/** The columns tell neither a draft nor the owner, and the platform lists the assets of all enterprises. */
function listedTitle({ title, is_published, enterprise: owner }: DigitalAsset, { enterprise }: Context): string {
  const marks = [
    ...(owner.enterprise_id === enterprise.enterprise_id ? [] : [owner.short_name]),
    ...(is_published ? [] : [translated('POSTS.POST_DRAFT')]),
  ];
  return marks.length ? `${title} (${marks.join(', ')})` : title;
}

export const digitalAssets = kind(digitalAsset, {
  page: 'DIGITAL_ASSETS_LIST',
  rightsPage: 'DIGITAL_ASEETS',
  module: 'digitalassets',
  title: 'COMMON_PAGE_TITLES.DIGITAL_ASSETS',
  recordTitle: 'COMMON_PAGE_TITLES.DIGITAL_ASSET',
  base: '/digitalassets/digitalassets',
  paths: {
    list: assetPaths.list(),
    create: '/digitalassets/digitalassets/:enterpriseId/create',
    edit: '/digitalassets/:id/digitalassets/digitalassets-edit',
  },
  fields: assetFields,
  actions: {
    OPEN: { only: 'tap', right: 'VIEW', go: (asset) => assetPaths.page(asset) },
    VIEW: {},
    DIGITAL_PLAY: {
      right: 'VIEW',
      when: ({ digital_asset_type }) => digital_asset_type.lookup_name !== 'IMAGE',
      go: (asset) => assetPaths.page(asset, 'play'),
    },
    PREVIEW: {
      right: 'VIEW',
      run: (asset) =>
        inject(AssetReactions).checkPreview(asset) && inject(Router).navigateByUrl(assetPaths.page(asset, 'preview')),
    },
    LIKE: reacting('LIKE', 'like'),
    UNLIKE: reacting('LIKE', 'like'),
    COMMENT: { right: 'VIEW', go: (asset) => assetPaths.page(asset, 'true') },
    SHARE: reacting('SHARE', 'socialShare'),
    DOWNLOAD: { ...reacting('DOWNLOAD', 'downloadFile'), when: isDownloadable },
    // The core says who edits, publishes and deletes an asset: its maker needs none of these rights.
    EDIT: {
      right: 'VIEW',
      go: assetPaths.edit,
      view: { when: (asset, context) => !isOwnArchived(asset, context) },
    },
    UNARCHIVE: {
      only: 'view',
      right: 'VIEW',
      label: 'COMMON_BUTTONS.BUTTON_UNARCHIVE',
      icon: 'box-open',
      when: (asset, context) => isOwnArchived(asset, context) && isPossible(digitalAsset, 'EDIT', asset, context),
      send: () => ({ is_archive: false }),
    },
    DIGITAL_ASSETS_PUBLISH: {
      right: 'VIEW',
      action: 'publish',
      label: ({ is_published }) => (is_published ? 'DIGITAL_ASSETS.UN_PUBLISH' : 'COMMON_BUTTONS.BUTTON_PUBLISH'),
      icon: ({ is_published }) => (is_published ? 'eye-slash' : 'upload'),
      send: (asset, _context, _answers, seen) => inject(DigitalAssetsService).publishUnpublishDigitalAsset(asset, seen),
      view: true,
      logAs: 'publishAndUnpublish',
    },
    DELETE: {
      right: 'VIEW',
      only: 'view',
      confirm({ count_comments }, context) {
        const more = count_comments ? 'POSTS.CONFIRM_COMMENTED_DELETE' : undefined;
        if (isMobileView(context)) return more ?? 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_DELETE';
        return {
          title: 'COMMON_BUTTONS.BUTTON_DELETE',
          text: more ?? 'COMMON_VALIDATION_MESSAGES.VALID_POST_DELETE_VALIDATION',
          no: 'COMMON_BUTTONS.BUTTON_CANCEL',
          yes: 'COMMON_BUTTONS.BUTTON_DELETE',
        };
      },
      send: async (asset, _context, _answers, seen) => {
        const [assets, router] = [inject(DigitalAssetsService), inject(Router)];
        await assets.deleteRecord(asset._id, seen);
        await router.navigateByUrl(assetPaths.list(), { replaceUrl: true });
      },
      after: 'stay',
      logAs: 'delete',
    },
  },
  list: {
    title: (context) => `DIGITAL_ASSETS.ALL_${listedType(context) ?? 'TYPE'}S`,
    columns: 'getDigitalAssetsHeaders',
    rowPage: listPageNamesEnum.DIGITAL_ASEETS,
    query: (context) => [['digital_asset_type.lookup_name', listedType(context)]],
    cells: {
      title: (asset, context) => {
        const text = listedTitle(asset, context);
        return { text, markup: linkCell(text, `title${asset._id}`, assetPaths.page(asset), context.menuQuery) };
      },
      imageName: listedTitle,
      is_downloadable: (asset, { now }) => {
        if (!isDownloadable(asset)) return translated('DIGITAL_ASSETS.NO_DOWNLOAD');
        const price = priceAt(asset.download_price_details, now);
        return translated(`DIGITAL_ASSETS.${price ? 'DOWNLOAD_FOR' : 'FREE_DOWNLOAD'}`, { price: priceText(price) });
      },
      isLiked: ({ count_likes: likes, count_views: views }) => translated('DIGITAL_ASSETS.FIGURES', { likes, views }),
    },
    lines: ['title', ['digital_asset_type', 'is_downloadable'], 'isLiked'],
    picture: pictureOf,
    tabs: [
      { label: 'POSTS.POST_PUBLISHED', name: 'PUBLISHED', when: hasTabs },
      { label: 'DIGITAL_ASSETS.UN_PUBLISHED', name: 'UN_PUBLISHED', when: hasTabs },
    ],
    header: {
      CREATE: {
        label: 'COMMON_BUTTONS.BUTTON_CREATE',
        icon: 'plus',
        go: (context) => assetPaths.create(context.enterprise.enterprise_id, listedType(context)),
      },
    },
    empty: 'DIGITAL_ASSETS.EMPTY',
  },
  create: assetForm,
  edit: {
    ...assetForm,
    title: (asset) => (assetTypeOf(asset) ? translated(`COMMON_BUTTONS.BUTTON_${assetTypeOf(asset)}`) : ''),
  },
});
