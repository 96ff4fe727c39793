import { amount, datetime, lookup, person, reference } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, NamedPerson, TenantRecord } from '../../records/references.ts';
import { donateProject, overseesDonations } from './donate-project.ts';

/** What the donor sends. It has the details of its transaction type only. */
export interface DonationOrder {
  transaction_type: LookupRef;
  donate_project: { donate_project_id: number; donate_project_name: string };
  check_details?: { check_number?: string; check_bank?: string; check_currency: LookupRef; check_amount: string };
  cash_details?: { cash_currency: LookupRef; cash_amount: string };
  payment_gateway_details?: { TXNAMOUNT: string };
  /** Who gave a check or cash that somebody else records; the sender, when not given. */
  user_profile?: NamedPerson;
  /** The same in each attempt from one page, so that a retry after a lost reply is not recorded again. */
  request_key?: string;
}

/** Money that a project has received. It is never changed. */
export interface Donation extends TenantRecord, Pick<DonationOrder, 'donate_project' | 'transaction_type'> {
  user_profile: NamedPerson;
  receipt_number: string;
  currency_code: string;
  /** Not in the project's currency. */
  is_other_currency: boolean;
  /** The amount and the time of every donation, however it was paid. */
  payment_gateway_details: { TXNAMOUNT: number; TXNDATE: string };
  /** What identifies the payment. Only the receipt shows it. */
  proof?: { check_bank?: string; check_number?: string; TXNID?: string; request_key?: string };
}

export const AMOUNT_DIGITS = 7;

export type Channel = 'check' | 'cash' | 'gateway';

export const channelOf = (type?: Pick<LookupRef, 'lookup_name'> | null): Channel =>
  type?.lookup_name === 'CHECK' ? 'check' : type?.lookup_name === 'PAYMENT' ? 'gateway' : 'cash';

/** The text key of what is wrong with a typed amount. */
export function amountFault(typed: unknown): string | undefined {
  const text = String(typed ?? '');
  if (Number(text) <= 0) return 'COMMON_VALIDATION_MESSAGES.VALID_AMOUNT_CANNOT_BE_ZERO';
  return /^\d+$/.test(text) && text.length <= AMOUNT_DIGITS ? undefined : 'COMMON_VALIDATION_MESSAGES.VALID_AMOUNT';
}

export const countedAmount = ({ is_other_currency, payment_gateway_details }: Donation): number =>
  is_other_currency ? 0 : payment_gateway_details.TXNAMOUNT;

export const donation = core<Donation>({
  path: 'donations',
  page: 'DONATE_PROJECTS',
  display: 'receipt_number',
  search: ['user_profile.f_name', 'user_profile.l_name', 'receipt_number'],
  fields: {
    donate_project: reference('donateprojects', { id: 'donate_project_id', copy: ['donate_project_name'] }),
    user_profile: person(),
    transaction_type: lookup('TRANSACTION_TYPES'),
    'payment_gateway_details.TXNAMOUNT': amount(),
    'payment_gateway_details.TXNDATE': datetime(),
  },
  owners: ['user_profile.user_profile_id'],
  actions: {
    // A mistyped amount, or a cheque that was not honoured. What was paid online stays.
    DELETE: {
      who: ({ transaction_type }, { role }) => overseesDonations(role) && channelOf(transaction_type) !== 'gateway',
    },
    DOWNLOAD: {
      right: 'DOWNLOAD',
      who: ({ user_profile }, { me, role }) => user_profile.user_profile_id === me || overseesDonations(role),
    },
  },
  indexed: [
    'donate_project.donate_project_id',
    'user_profile.user_profile_id',
    'payment_gateway_details.TXNDATE',
    'is_other_currency',
  ],
  numbered: { receipt_number: { prefix: 'DN-', digits: 5 } },
  counters: [
    {
      on: donateProject,
      by: 'donate_project.donate_project_id',
      count: { amount_donated: countedAmount, count_donations: () => true },
    },
  ],
});
