import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { notSignedIn } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { isGuest } from '../../engine/session/caller.ts';
import { seal, unseal } from '../../engine/session/secrets.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

const PATH = 'api/v1/storesignin';
const STORE_TOKEN_MS = 5 * 60_000;

/** A key of its own, so that no other encrypted value passes as a token. */
const keyOf = ({ server }: Work) => `store ${server.signingKey}`;

function profileIdIn(token: string, work: Work): number | undefined {
  try {
    const text = unseal(token, keyOf(work));
    // What is not encrypted comes back as it is.
    if (text === token) return undefined;
    const [profileId, expires] = JSON.parse(text) as [number, number];
    return expires > work.now.getTime() ? profileId : undefined;
  } catch {
    return undefined;
  }
}

/** Who a store's token was issued for, while it lasts. */
export async function storeCustomer(work: Work, token = '') {
  const id = profileIdIn(token, work);
  const profile = id === undefined ? undefined : await work.records.get(userProfile, id);
  if (!profile) return undefined;
  const account = await work.records.get(userAccount, accountIdOf(profile));
  const { _id, f_name, l_name, enterprise } = profile;
  return { user_profile_id: _id, f_name, l_name, email: account?.email, enterprise };
}

export default [
  /** The token tells a store who is there. It opens nothing in this server. */
  route('POST', PATH, {
    async handle(work) {
      // Guests share one profile, which is nobody's to shop with.
      if (isGuest(work.caller)) return {};
      return { token: seal(JSON.stringify([work.caller.profileId, work.now.getTime() + STORE_TOKEN_MS]), keyOf(work)) };
    },
  }),
  route('GET', PATH, {
    anonymous: true,
    async handle(work, { query }) {
      const customer = await storeCustomer(work, query['token']);
      if (!customer) throw notSignedIn('The token is not valid');
      return customer;
    },
  }),
];
