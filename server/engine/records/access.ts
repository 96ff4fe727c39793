import type { RightsField } from '../../../domain/constants/rights.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { notAllowed, notFound, notSignedIn } from '../http/refusal.ts';
import { isGuest, isPlatform, mayActIn } from '../session/caller.ts';
import type { Work } from '../work.ts';
import type { Collection } from './collection.ts';
import type { Condition } from './conditions.ts';
import type { Query } from './list-request.ts';
import { enterpriseIdOf } from './records.ts';

const has = async (collection: Collection, work: Work, field: RightsField, enterpriseId?: number) =>
  collection.core.page !== undefined && (await work.server.rights.can(work.caller, collection.core.page, field, enterpriseId));

const isOwn = (record: object, work: Work) => (record as StoredRecord).created_by?._id === work.caller.profileId;

/** Anyone can come in as a guest: what people keep is open to guests only where its page is. */
async function refuseGuests(collection: Collection, work: Work, enterpriseId: number): Promise<void> {
  const { access, core, scope = 'tenant' } = collection;
  const isOpen = scope !== 'tenant' || !core.page || access?.guestsRead || access?.openLists;
  if (isGuest(work.caller) && !isOpen && !(await has(collection, work, 'VIEW', enterpriseId))) throw notAllowed();
}

/** Narrows a list to the enterprise asked for and to what the caller may see there. */
export async function readable(collection: Collection, work: Work, askedFor: string | undefined, picking: boolean, query: Query): Promise<Condition> {
  const { caller } = work;
  if (!caller.role && !(picking ? collection.access?.openPicks : collection.access?.openLists)) throw notSignedIn();
  const scope = collection.scope ?? 'tenant';
  const enterpriseId = Number(askedFor ?? caller.enterprise.enterprise_id);
  const conditions: Condition[] = [];
  if (scope === 'shared') conditions.push({ path: 'enterprise.enterprise_id', is: [0, enterpriseId] });
  else if (scope !== 'platform') {
    const all = isPlatform(caller) && enterpriseId === 0 && scope === 'tenant';
    if (!all) conditions.push({ path: 'enterprise.enterprise_id', is: enterpriseId });
  }
  const isOpen = !caller.role && !picking;
  if (scope !== 'platform' && !isOpen && !mayActIn(caller, enterpriseId)) throw notAllowed();
  if (!picking || !collection.access?.openPicks) await refuseGuests(collection, work, enterpriseId);
  const read = collection.access?.read ?? 'members';
  if (read !== 'members' && !(await has(collection, work, 'VIEW', enterpriseId))) {
    if (read === 'right' && !picking) throw notAllowed();
    if (read === 'own') conditions.push({ path: 'created_by._id', is: caller.profileId });
  }
  const visible = await collection.visible?.(work, picking, query);
  if (visible) conditions.push(visible);
  return { all: conditions };
}

/** A record outside the caller's reach is answered like one that does not exist. */
export async function checkReadable(collection: Collection, work: Work, record: object): Promise<void> {
  if (!work.caller.role) throw notSignedIn();
  const scope = collection.scope ?? 'tenant';
  const owner = enterpriseIdOf(record);
  const everybodys = scope === 'platform' || (scope === 'shared' && owner === 0);
  if (!everybodys && !mayActIn(work.caller, owner)) throw notFound();
  await refuseGuests(collection, work, owner);
  const read = collection.access?.read ?? 'members';
  if (read === 'members' || (read === 'own' && isOwn(record, work))) return;
  if (!(await has(collection, work, 'VIEW', everybodys ? undefined : owner))) throw notAllowed();
}

/** For what concerns no record of the caller's own: only the page's right counts. */
export async function checkRight(collection: Collection, work: Work, right: RightsField, enterpriseId: number): Promise<void> {
  if (!work.caller.role) throw notSignedIn();
  if (!mayActIn(work.caller, enterpriseId) || !(await has(collection, work, right, enterpriseId))) throw notAllowed();
}

/** Whether the caller may write at all, and with which right. `record` is the stored one on a change. */
export async function checkWritable(
  collection: Collection,
  work: Work,
  rights: readonly RightsField[],
  enterpriseId: number,
  record?: object,
): Promise<void> {
  const { caller } = work;
  const { write = 'right', guestsCreate = false } = collection.access ?? {};
  if (!caller.role) throw notSignedIn();
  // The platform's records that have rules of their own concern people of all enterprises.
  const decidesAlone = typeof write === 'function' && collection.scope === 'platform';
  if (!decidesAlone && !mayActIn(caller, enterpriseId)) throw record ? notFound() : notAllowed();
  if (isGuest(caller)) {
    if (guestsCreate && !record) return;
    throw notAllowed();
  }
  if (write === 'nobody') throw notAllowed();
  if (typeof write === 'function') {
    if (await write(work, enterpriseId, record)) return;
    throw notAllowed();
  }
  if (write === 'platform') {
    if (isPlatform(caller)) return;
    throw notAllowed();
  }
  if (write === 'own' && (!record || isOwn(record, work))) return;
  for (const right of rights) if (await has(collection, work, right, enterpriseId)) return;
  throw notAllowed();
}
