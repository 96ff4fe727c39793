/*
 * Defines two actions on enterprise rows: one opens the dialog for subscribing or unsubscribing,
 * the other the dialog for referral codes. Both load their dialog component only when they run.
 * For the referral codes, the stored ones are first matched with the published user types, so that
 * the dialog gets an entry for each type that may have a code.
 */
import { inject } from '@angular/core';
import { needsCode } from '../../../domain/admin/users/user-type.ts';
import type { Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { isPrivileged } from '../../../domain/records/actor.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import type { ListRow } from '../../framework/table/list-row.ts';
import { type ReferralCode, ReferralCodeService } from './referral-code-service.ts';
import { type EnterpriseSubscription, subscriptionMode } from './subscription-mode.ts';

const ENTERPRISES = 'api/v1/enterprises';

/** What a row of the schools list knows of the person. */
export type School = ListRow & Enterprise & EnterpriseSubscription;

/** Subscribes the person as an external user, or unsubscribes them. */
export const subscribe: RecordAction<Enterprise> = {
  right: 'VIEW',
  // With the action set, subscriptionMode() cannot answer 'notice', so this is true only if the
  // person can subscribe or unsubscribe. A predefined enterprise that the person has not joined
  // gives undefined, hence false.
  when: (row) => !!subscriptionMode({ ...(row as School), action: 'SUBSCRIBE' }, session.selectedEnterpriseId),
  guest: 'sign-in',
  run: async (row) => {
    // Must be injected before the await, after which there is no injection context any more.
    const dialogs = inject(Dialogs);
    const { EnterpriseSubscribeComponent } = await import('./enterprise-subscribe.component.ts');
    await dialogs.open(EnterpriseSubscribeComponent, { data: { ...row, action: 'SUBSCRIBE' }, width: '480px' });
  },
  after: 'reload',
};

interface JoinedType {
  readonly _id: number;
  readonly NAME: string;
  readonly user_type_name: string;
}

/** The codes of the enterprise, with an empty one for each user type that has none. */
async function openReferralCodesPopup(recordId: number): Promise<void> {
  // All three are injected before the first await, for the same reason as in subscribe.
  const [service, files, dialogs] = [inject(ReferralCodeService), inject(PublishedFiles), inject(Dialogs)];
  // None of the three needs another's result, so they load side by side. If one fails, the dialog
  // does not open.
  const [{ referral_codes = [], is_predefined }, types, { ReferralCodesComponent }] = await Promise.all([
    service.getSelectedRecordData(recordId, ENTERPRISES),
    files.getDynamicJson<Partial<Record<string, JoinedType[]>>>(recordId, 'user_types', 'list'),
    import('./referral-codes.component.ts'),
  ]);
  // Both sides of the lookup use the id as a string, so 7 and '7' would find the same code.
  const known = new Map(referral_codes.map((code) => [String(code.user_type_id), code.referral_code]));
  // Sets the order in the dialog: the types of end users come before those of external users. A
  // role that is missing from the file adds none.
  const joined = ['ENTERPRISE_END_USER', 'ENTERPRISE_EXTERNAL_USER'].flatMap((role) => types[role] ?? []);
  // Of a private enterprise fans may need one, too.
  const codes = joined
    .filter((type) => is_predefined || needsCode(type))
    .map(({ _id, NAME }): ReferralCode => ({
      user_type_id: _id,
      displayName: NAME,
      referral_code: known.get(String(_id)) ?? '',
    }));
  // The path is the one the codes were read from, so that the dialog checks and patches the same
  // record. Types that were given an empty code here are not sent unless they are edited.
  await dialogs.open(ReferralCodesComponent, {
    id: 'referralCodeModal',
    data: { recordId, collectionPath: ENTERPRISES, codes },
    width: '480px',
  });
}

/** An enterprise's own administrators set them, too. */
export const referralCodes: RecordAction<Enterprise> = {
  right: true,
  // The right to edit enterprises opens this on every row. Without it, a privileged actor gets it
  // only on the row of their own enterprise. Because of inject(), the function can only be called
  // within an injection context.
  when: ({ _id }, actor) =>
    inject(RightsService).can('ENTERPRISES', 'EDIT') || (isPrivileged(actor) && _id === actor.enterpriseId),
  view: true,
  run: (row) => openReferralCodesPopup(row._id),
};
