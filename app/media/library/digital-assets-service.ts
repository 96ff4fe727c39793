import { inject, Injectable } from '@angular/core';
import type { AssetAction } from '../../../domain/media/asset-access.ts';
import {
  relatedOne,
  tagKinds,
  type AssetFilterType,
  type Related,
  type TagKey,
} from '../../../domain/media/asset-tags.ts';
import { digitalAsset, type AssetType, type DigitalAsset } from '../../../domain/media/digital-asset.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { queryText, type QueryPart } from '../../core/rest/query-text.ts';
import { ResponseCache } from '../../core/rest/response-cache.ts';
import { Screen } from '../../core/screen.ts';

export interface AssetQuestion {
  readonly type?: AssetType;
  readonly related?: Related;
  readonly search?: string;
  /** The id of an asset to leave out. */
  readonly without?: number;
}

const MOST_OPTIONS = 50;
const CACHED_SECONDS = 24 * 60 * 60;

/** The requests about the media library that the list and form engines don't make. */
@Injectable({ providedIn: 'root' })
export class DigitalAssetsService {
  readonly #client = inject(Collections).of(digitalAsset);
  readonly #rest = inject(AuthService);
  readonly #cache = inject(ResponseCache);
  readonly #lookups = inject(RecordLookups);
  readonly #screen = inject(Screen);

  /** One page of the selected enterprise's assets, newest first. */
  getAll(
    page: number,
    rows: number,
    { type, related = {}, search, without }: AssetQuestion,
  ): Promise<ListReply<DigitalAsset>> {
    const tag = relatedOne(related);
    const query: QueryPart[] = [
      ['enterprise.enterprise_id', this.#lookups.getSelcetedEnterpriseObj().enterprise_id],
      ['skip', page],
      ['limit', rows],
      ['search', search],
      ['without', without],
      ['digital_asset_type.lookup_name', type],
      ['mobileview', this.#screen.isMobileWindow() || undefined],
      ...(tag ? [[`related_type.${tag[0]}.id`, tag[1]] as const] : []),
    ];
    return this.#orKept(`?${queryText(query)}`, this.#client.list(query, true));
  }

  getDigitalAssetById(id: number | string): Promise<DigitalAsset> {
    return this.#orKept(`/${id}`, this.#client.get(id, [], true));
  }

  /** Answers with the asset and its new counters. */
  digitalAssetAction(id: number, action: AssetAction): Promise<DigitalAsset> {
    return this.#client.run(action, {}, id);
  }

  viewDigitalAssets({ _id, enterprise }: DigitalAsset): Promise<DigitalAsset> {
    return this.#client.run('VIEW', { digital_asset_id: _id, enterprise }, _id);
  }

  publishUnpublishDigitalAsset(
    { _id, enterprise, is_published }: DigitalAsset,
    seen: string | undefined,
  ): Promise<DigitalAsset> {
    return this.#client.run('publish', { enterprise, is_published: !is_published }, _id, seen);
  }

  deleteRecord(id: number, seen?: string): Promise<unknown> {
    return this.#client.remove(id, seen);
  }

  getDigitalAssetFilterTypes(enterpriseId: number): Promise<AssetFilterType[]> {
    return this.#client.special('filtertypes', [['enterprise.enterprise_id', enterpriseId]], true);
  }

  /** The first options of one kind of tag; typing finds the others. */
  getSelectedTypeNames(key: TagKey, enterpriseId: number, search: string): Promise<{ ID: number; NAME: string }[]> {
    const { api, where = {} } = tagKinds[key];
    const query = queryText([
      ['type', 'drop'],
      ['enterprise.enterprise_id', enterpriseId],
      ['only_own', enterpriseId === 0 || undefined],
      ...Object.entries(where),
      ['search', search],
      ['limit', MOST_OPTIONS],
    ]);
    return this.#rest.read(`api/v1/${api}?${query}`, { fresh: true });
  }

  getFilepath(path: string): Promise<Blob> {
    return this.#rest.file<Blob>(path, { as: 'blob' });
  }

  /** The copy of a file that `downloadMediaFile` has put in the offline cache. */
  getMediaFile(path: string): Blob | undefined {
    return this.#cache.get<{ data: Blob }>(path)?.data;
  }

  async downloadMediaFile(path: string): Promise<void> {
    if (!this.getMediaFile(path)) this.#cache.set(path, { data: await this.getFilepath(path) }, '', CACHED_SECONDS);
  }

  /** Without a connection the last reply stands in, so that the pictures in the cache can still be reached. */
  async #orKept<Reply>(name: string, read: Promise<Reply>): Promise<Reply> {
    const key = `${digitalAsset.path}${name}`;
    try {
      const reply = await read;
      this.#cache.set(key, reply, '', CACHED_SECONDS);
      return reply;
    } catch (failure) {
      if (parseApiError(failure).status === 0 && this.#cache.has(key)) return this.#cache.get<Reply>(key)!;
      this.#cache.remove(key);
      throw failure;
    }
  }
}
