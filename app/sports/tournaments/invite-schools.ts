import { inject } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { enterpriseTypesEnum } from '../../../domain/constants/vocabulary.ts';
import type { LoginUser } from '../../../domain/admin/users/login.ts';
import { InviteService } from '../../admin/index.ts';
import { storedObject } from '../../core/local-storage.ts';

/** Those who play among their like; all others invite schools. */
const PEERS: readonly (string | undefined)[] = ['CLUBS', 'BUSINESSES', 'NON_PROFITS'];

/** Opens the invitation popup of a tournament or a match. Needs an injection context. */
export function inviteSchools({ path }: { readonly path: string }, recordId: number): Promise<void> {
  const own = storedObject<LoginUser['enterprise']>(storageKeysEnum.ENTERPRISE)?.enterprise_type?.lookup_name;
  return inject(InviteService).openInviteEnterprisePopup({
    recordId,
    apiURL: `api/v1/${path}`,
    enterpriseType: PEERS.includes(own) ? own! : enterpriseTypesEnum.SCHOOLS,
  });
}
