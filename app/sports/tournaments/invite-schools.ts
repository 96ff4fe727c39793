import { inject } from '@angular/core';
import { enterpriseTypesEnum } from '../../../domain/constants/vocabulary.ts';
import { InviteService } from '../../admin/index.ts';
import { session } from '../../core/session/session.ts';

/** Those who play among their like; all others invite schools. */
const PEERS: readonly (string | undefined)[] = ['CLUBS', 'BUSINESSES', 'NON_PROFITS'];

/** Opens the invitation popup of a tournament or a match. Needs an injection context. */
export function inviteSchools({ path }: { readonly path: string }, recordId: number): Promise<void> {
  const own = session.enterprise?.enterprise_type?.lookup_name;
  return inject(InviteService).openInviteEnterprisePopup({
    recordId,
    apiURL: `api/v1/${path}`,
    enterpriseType: PEERS.includes(own) ? own! : enterpriseTypesEnum.SCHOOLS,
  });
}
