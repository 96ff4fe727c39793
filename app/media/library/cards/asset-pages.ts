import { computed, inject } from '@angular/core';
import { paginationCountsEnum } from '../../../../domain/constants/figures.ts';
import type { DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import { GrowingList } from '../../../framework/lists/growing-list.ts';
import { DigitalAssetsService, type AssetQuestion } from '../digital-assets-service.ts';

const PER_PAGE = paginationCountsEnum.DIGI_PAGINATION_PER_PAGE_COUNT;

/** The assets that answer a question, read page by page. Needs an injection context. */
export function assetPages(question: () => AssetQuestion): GrowingList<DigitalAsset, AssetQuestion> {
  const assets = inject(DigitalAssetsService);
  return new GrowingList({
    params: computed(question, { equal: (a, b) => JSON.stringify(a) === JSON.stringify(b) }),
    read: (asked, page) => assets.getAll(page, PER_PAGE, asked),
    key: ({ _id }) => _id,
    log: ['DigitalAssetsListComponent', 'getDigitalAssetsListData'],
  });
}
