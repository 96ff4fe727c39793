/*
 * Opens the invitation dialog and makes the requests it needs. Opening first loads the current
 * record, which then travels in the dialog data together with the target. The dialog calls back
 * into this service for its candidates and for the final write, which goes to the same record
 * address that was read.
 */
import { inject, Injectable } from '@angular/core';
import type { Inviting } from '../../../../domain/admin/tenants/enterprise-invitation.ts';
import type { Enterprise } from '../../../../domain/admin/tenants/enterprise.ts';
import { Dialogs } from '../../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../../core/logger.ts';
import { AuthService } from '../../../core/rest/auth-service.ts';
import { type QueryPart, queryText } from '../../../core/rest/query-text.ts';

/**
 * The part of an enterprise that a row of the candidate list needs.
 */
export type Candidate = Pick<Enterprise, '_id' | 'short_name' | 'enterprise_icon' | 'enterprise_icon_file_path'>;

/** The record that enterprises are invited to. */
export interface InvitationTarget {
  readonly recordId: number;
  /** Such as "api/v1/tournamentevents". */
  readonly apiURL: string;
  /** The lookup name of an enterprise type, which narrows the candidates and names the title. */
  readonly enterpriseType?: string;
}

/**
 * The target plus the record as it was read just before the dialog opened.
 */
export interface InvitationData extends InvitationTarget {
  readonly selectedRecordObj: Inviting;
}

@Injectable({ providedIn: 'root' })
export class InviteService {
  readonly #rest = inject(AuthService);
  readonly #dialogs = inject(Dialogs);
  readonly #logger = inject(LoggerService);

  /** Resolves when the popup closes. */
  async openInviteEnterprisePopup(target: InvitationTarget): Promise<void> {
    // The component and the record load at the same time, and the dialog opens only when both are
    // there. If either fails, the error is logged and thrown again, so the caller has to handle
    // it.
    const [{ InviteEnterprisesComponent }, selectedRecordObj] = await Promise.all([
      import('./invite-enterprises.component.ts'),
      this.getSelectedRecordData(target.recordId, target.apiURL),
    ]).catch((error: unknown) => {
      this.#logger.setLoggerError('InviteService', 'openInviteEnterprisePopup', error);
      throw error;
    });
    const data: InvitationData = { ...target, selectedRecordObj };
    await this.#dialogs.open(InviteEnterprisesComponent, { id: 'inviteEnterpriseModal', width: '520px', data });
  }

  getSelectedRecordData(recordId: number, collectionPath: string): Promise<Inviting> {
    // Asks for a fresh read because the dialog sends the invitations found here back as part of
    // the full list; an outdated record could lack some.
    return this.#rest.read(`${collectionPath}/${recordId}`, { fresh: true });
  }

  getEnterprisesListToInvite(parentId: number | undefined, type: string | undefined, search: string) {
    const filters: QueryPart[] = [
      ['parent_enterprise_id', parentId],
      ['enterprise_type.lookup_name', type],
      ['search', search],
    ];
    // Filters with an empty value are dropped: with no parent, the type SCHOOLS and an empty
    // search, just the type filter joins the two fixed parts. is_predefined stays outside the
    // filter, since its value false would be dropped as well.
    const query = queryText([['type', 'drop'], ['is_predefined', false], ...filters.filter(([, value]) => value)]);
    return this.#rest.read<Candidate[]>(`api/v1/enterprises?${query}`, { fresh: true });
  }

  inviteEnterprises(body: object, recordId: number, collectionPath: string): Promise<unknown> {
    // The flag comes last, so a key of the same name in the body can't replace it.
    const invitation = { ...body, isInviteEnterpriseAction: true };
    // Patches the record itself: id 12 under "api/v1/tournamentevents" gives
    // "api/v1/tournamentevents/12".
    return this.#rest.write('PATCH', `${collectionPath}/${recordId}`, invitation);
  }
}
