import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { stored, storedObject } from '../../core/local-storage.ts';

type Id = number | string;

/** The enterprise whose lookups a preferences form offers, by the address of its page and the id in that address. */
export function preferencesEnterprise(path: string, routeId: Id | undefined, ofForm?: Id): Id | undefined {
  const own = storedObject<{ _id?: number; enterprise_id?: number }>(storageKeysEnum.ENTERPRISE);
  const ownId = own?._id ?? own?.enterprise_id;
  const [, , third = '', fourth = ''] = path.split(/[?#]/)[0]!.split('/').filter(Boolean);
  if (['enterprise-create', 'myprofile-edit'].includes(third)) return ownId;
  if (['enterprise-edit', 'branch-create'].includes(fourth) && routeId) return routeId;
  return ofForm || stored(storageKeysEnum.SELECTED_ENTERPRISE) || ownId;
}
