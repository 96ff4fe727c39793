import { inject } from '@angular/core';
import { enterpriseTypesEnum } from '../../../domain/constants/vocabulary.ts';
import { InviteService } from '../../admin/index.ts';

/** Opens the invitation popup of a tournament or a match. Needs an injection context. */
export const inviteSchools = ({ path }: { readonly path: string }, recordId: number): Promise<void> =>
  inject(InviteService).openInviteEnterprisePopup({
    recordId,
    apiURL: `api/v1/${path}`,
    enterpriseType: enterpriseTypesEnum.SCHOOLS,
  });
