import type { Enterprise } from './enterprise.ts';

/** An entry of a record's `invited_enterprises`. */
export interface InvitedEnterprise {
  _id: number;
  /** Absent for an enterprise without an account. */
  enterprise_id?: number;
  enterprise: { enterprise_id?: number; enterprise_name: string; short_name: string };
  is_nonregistered_enterprise: boolean;
  invited_on: string;
}

/** A record that other enterprises can be invited to. */
export interface Inviting {
  invited_enterprises?: InvitedEnterprise[];
}

export interface OtherEnterprise {
  enterpriseName: string;
  enterpriseEmail: string;
}

export const OTHER_ENTERPRISE = { name: { min: 3, max: 120 }, email: { max: 60 } } as const;

type Party = Pick<Enterprise, '_id' | 'is_predefined' | 'parent_enterprise_id'>;

/** Predefined enterprises are not invited, and a child enterprise invites its siblings only. */
export const mayInvite = (host: Party, guest: Party): boolean =>
  guest._id !== host._id &&
  !guest.is_predefined &&
  (!host.parent_enterprise_id?._id || guest.parent_enterprise_id?._id === host.parent_enterprise_id._id);
