import type { LookupRef } from '../../../domain/records/references.ts';
import { administers } from '../../../domain/admin/users/administrators.ts';

/** An enterprise and the person's membership status in it. */
export interface EnterpriseSubscription {
  readonly _id: number;
  readonly enterprise_name: string;
  readonly shortName: string;
  readonly is_predefined: boolean;
  readonly userProfileId?: number;
  readonly userProfileStatus?: LookupRef;
  readonly userProfileRole?: string;
  readonly isSubscribed?: boolean;
  /** What the person has asked for; without it the popup only tells why there is nothing to subscribe to. */
  readonly action?: 'SUBSCRIBE';
}

export type SubscriptionMode = 'subscribe' | 'unsubscribe' | 'notice';

/** What the person can do about an enterprise, if anything. */
export function subscriptionMode(asked: EnterpriseSubscription, selectedId: number): SubscriptionMode | undefined {
  const status = asked.userProfileStatus?.lookup_name;
  const isClosed = asked.is_predefined || asked._id === selectedId;
  if (!isClosed && (!asked.userProfileId || status === 'INACTIVE')) return 'subscribe';
  if (asked.action)
    return asked.userProfileId && status === 'ACTIVE' && !administers(asked.userProfileRole)
      ? 'unsubscribe'
      : undefined;
  return isClosed ? 'notice' : undefined;
}
