import { isObject } from '../../engine/records/clean-body.ts';
import type { Work } from '../../engine/work.ts';

/** A browser's Web Push subscription. Its push token is this as JSON text. */
export interface PushSubscription {
  readonly endpoint: string;
  readonly keys: { readonly p256dh: string; readonly auth: string };
}

const LONGEST_TOKEN = 4000;

function subscriptionIn(token: unknown): PushSubscription | undefined {
  if (typeof token !== 'string' || token.length > LONGEST_TOKEN) return undefined;
  try {
    const { endpoint, keys } = JSON.parse(token) as Record<string, unknown>;
    const { p256dh, auth } = isObject(keys) ? keys : ({} as Record<string, unknown>);
    if (typeof p256dh !== 'string' || typeof auth !== 'string') return undefined;
    return { endpoint: new URL(String(endpoint)).href, keys: { p256dh, auth } };
  } catch {
    return undefined;
  }
}

/** A subscription belongs to one session and ends with it. False for a token that is no subscription. */
export async function keepPushToken({ tx }: Work, sessionId: string, token: unknown): Promise<boolean> {
  const subscription = subscriptionIn(token);
  if (!subscription) return false;
  const { endpoint, keys } = subscription;
  await tx.query('delete from push_subscriptions where session = $1', [sessionId]);
  await tx.query(
    `insert into push_subscriptions values ($1, $2, $3, $4)
     on conflict (endpoint) do update set session = $2, p256dh = $3, auth = $4`,
    [endpoint, sessionId, keys.p256dh, keys.auth],
  );
  return true;
}

export async function subscriptionsOf({ tx, now }: Work, profileIds: readonly number[]): Promise<PushSubscription[]> {
  const rows = await tx.query<{ endpoint: string; p256dh: string; auth: string }>(
    `select endpoint, p256dh, auth from push_subscriptions join sessions on token_hash = session
     where profile_id = any($1::bigint[]) and expires_at > $2`,
    [profileIds, now],
  );
  return rows.map(({ endpoint, ...keys }) => ({ endpoint, keys }));
}

export const dropSubscription = ({ tx }: Work, endpoint: string) =>
  tx.query('delete from push_subscriptions where endpoint = $1', [endpoint]);
