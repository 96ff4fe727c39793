import type { Queryable } from '../../engine/database/database.ts';
import { networkOf } from '../../engine/session/network.ts';
import { Tries } from './tries.ts';

const MINUTES = 15;
export const KNOWN_DAYS = 90;
const fromHere = new Tries('sign-in', 5, MINUTES);
/** So high that a stranger can't lock people out by the way, and still too low to guess a password. */
const fromAnywhere = new Tries('sign-in account', 100, MINUTES);
const ofAddress = new Tries('sign-in address', 300, MINUTES);
/** Where people have signed in before, only tries from there lock them out: by the others, a stranger could do so for ever. */
const knownHere = new Tries('signed in', 1, KNOWN_DAYS * 24 * 60);

const pair = (account: string, ip: string) => `${account} ${networkOf(ip)}`;

/** Wrong passwords are counted for an account at an address: who is elsewhere can sign in meanwhile. */
export const signInTries = {
  spent: async (db: Queryable, account: string, ip: string, now: Date): Promise<boolean> =>
    (await fromHere.spent(db, pair(account, ip), now)) ||
    (((await fromAnywhere.spent(db, account, now)) || (await ofAddress.spent(db, ip, now))) &&
      !(await knownHere.spent(db, pair(account, ip), now))),

  async add(db: Queryable, account: string, ip: string, now: Date): Promise<void> {
    await fromHere.add(db, pair(account, ip), now);
    await fromAnywhere.add(db, account, now);
    await ofAddress.add(db, ip, now);
  },

  /** Once the person has shown who they are. */
  async forget(db: Queryable, account: string, ip: string, now: Date): Promise<void> {
    await fromHere.forget(db, pair(account, ip));
    await fromAnywhere.forget(db, account);
    await knownHere.forget(db, pair(account, ip));
    await knownHere.add(db, pair(account, ip), now);
  },
};
