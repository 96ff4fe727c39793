import { tellOthers } from './tell-others.ts';
import { isDeepStrictEqual } from 'node:util';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { rulesOfChange } from '../../../domain/records/action-rules.ts';
import { unstoredNames } from '../../../domain/records/declared-names.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { EnterpriseRef, LanguageTranslationEntry, StoredRecord } from '../../../domain/records/references.ts';
import { badRequest, changedMeanwhile, notAllowed, notFound, taken } from '../http/refusal.ts';
import { isPlatform, mayActIn } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { checkWritable } from './access.ts';
import { mergeAttributes } from './attribute-merge.ts';
import { checkRules } from './action-rules.ts';
import { checkRecord } from './check-record.ts';
import { cleanBody, isObject, NEVER_TAKEN } from './clean-body.ts';
import type { AnyCollection, Draft, UploadedFile } from './collection.ts';
import type { Condition } from './conditions.ts';
import { ownedFields, startingFields } from './owned-fields.ts';
import { takenOf } from './taken-fields.ts';
import { present } from './present-records.ts';
import { enterpriseOf } from './read-records.ts';
import { enterpriseIdOf } from './records.ts';
import { resolveRelations, withKnownStatus } from './relations.ts';
import { sentBefore } from './repeats.ts';
import { keepSecretFields } from './secret-fields.ts';
import { asSeenBy, changeSettings, settingsCore } from './shared-settings.ts';
import { dropFiles, storeUploads } from './uploads.ts';
import { holdByKey } from './upsert.ts';
import { refreshCopies, refuseWhileUsed } from './uses.ts';

type Fields = Record<string, unknown>;

/** The enterprise that a body names, when the caller may act there; else the one signed in to. */
async function namedEnterprise(body: unknown, work: Work): Promise<EnterpriseRef> {
  const named = isObject(body) ? valueAt(body, 'enterprise.enterprise_id') : undefined;
  if (named === undefined || named === null || named === '') return work.caller.enterprise;
  const id = Number(named);
  if (!Number.isSafeInteger(id)) throw badRequest('Not an enterprise');
  if (!mayActIn(work.caller, id)) throw notAllowed();
  const enterprise = (await work.server.enterpriseNames()).get(id);
  if (!enterprise) throw badRequest('Not an enterprise');
  return enterprise;
}

/** Whose settings of a shared record a change is about. The body may name the record's owner, as it was read. */
async function settingEnterprise(body: unknown, owner: number, work: Work): Promise<EnterpriseRef> {
  const named = Number(isObject(body) ? valueAt(body, 'enterprise.enterprise_id') : undefined);
  return named === owner && !mayActIn(work.caller, owner) ? work.caller.enterprise : namedEnterprise(body, work);
}

const ON: readonly unknown[] = [true, 'true', 'Yes'];

/** Switching a record on or off is a right of its own, apart from editing it. */
function rightsFor(body: unknown, statusField = 'status'): RightsField[] {
  const changes = isObject(body) ? body : {};
  const names = Object.keys(changes).filter((name) => !name.startsWith('reason_') && !NEVER_TAKEN.has(name));
  const status = valueAt(changes, `${statusField}.lookup_name`);
  if (!names.length || !names.every((name) => name === 'is_enabled' || name === statusField)) return ['EDIT'];
  const off = status === undefined ? !ON.includes(changes['is_enabled']) : status !== 'ACTIVE';
  return [off ? 'INACTIVATE' : 'ACTIVATE', 'EDIT'];
}

async function refuseDuplicates(
  collection: AnyCollection,
  record: object,
  enterpriseId: number,
  work: Work,
  before?: StoredRecord,
) {
  const { unique = [], path: name } = collection.core;
  const rivals = collection.scope === 'shared' || collection.scope === 'platform' ? name : `${name} of ${enterpriseId}`;
  for (const paths of unique) {
    const values = paths.map((path) => valueAt(record, path));
    if (values.every((value) => value === undefined || value === null || value === '')) continue;
    // A record that has a twin already, as samples and what the platform adds later may be, must stay editable.
    if (before && paths.every((path, i) => (valueAt(before, path) ?? null) === (values[i] ?? null))) continue;
    const same: Condition[] = paths.map((path, i) => ({ path, is: (values[i] ?? '') as string | number }));
    const known = values.every((value) => value !== undefined && value !== null)
      ? same
      : same.filter((_, i) => values[i] != null);
    const owner: Condition = {
      path: 'enterprise.enterprise_id',
      is: collection.scope === 'shared' ? [0, enterpriseId] : enterpriseId,
    };
    const among = collection.scope === 'platform' ? known : [owner, ...known];
    // The lock lets only one at a time write these values, so that the check holds.
    const place = `${rivals}: ${JSON.stringify(paths.map((path, i) => [path, values[i] ?? null]))}`;
    const [, twins] = await Promise.all([
      work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [place]),
      work.records.find<StoredRecord>(collection.core, { all: among }),
    ]);
    if (
      twins.some(
        (twin) =>
          twin._id !== before?._id && paths.every((path, i) => (valueAt(twin, path) ?? null) === (values[i] ?? null)),
      )
    )
      throw taken(paths.at(-1)!);
  }
}

/** Gives new translations an id, stamps the changed ones and drops those named as deleted. */
async function keepTranslations(draft: Fields, work: Work, before?: object): Promise<void> {
  const deleted = draft['deleted_translation_ids'];
  delete draft['deleted_translation_ids'];
  const entries = draft['language_translations'] as LanguageTranslationEntry[] | undefined;
  if (!Array.isArray(entries)) return;
  const stored = new Map(
    ((before as { language_translations?: LanguageTranslationEntry[] } | undefined)?.language_translations ?? []).map(
      (entry) => [entry._id, entry],
    ),
  );
  const kept: LanguageTranslationEntry[] = [];
  for (const entry of entries) {
    if (entry._id !== undefined && Array.isArray(deleted) && deleted.map(Number).includes(Number(entry._id))) continue;
    const { is_enabled_value, language_name_value, updated_by_value, updatedAt, updated_by, ...texts } = entry;
    const old = stored.get(entry._id);
    const { updatedAt: oldDate, updated_by: oldPerson, ...oldTexts } = old ?? {};
    const same = old && isDeepStrictEqual({ ...oldTexts, ...texts }, oldTexts);
    kept.push({
      ...(texts as LanguageTranslationEntry),
      _id: old?._id ?? (await work.records.nextId()),
      updatedAt: same ? oldDate : work.now.toISOString(),
      updated_by: same ? oldPerson : work.caller.person,
    });
  }
  draft['language_translations'] = kept;
}

const merge = (stored: unknown, change: unknown): unknown =>
  isObject(stored) && isObject(change)
    ? {
        ...stored,
        ...Object.fromEntries(Object.entries(change).map(([name, value]) => [name, merge(stored[name], value)])),
      }
    : change;

async function reply(
  collection: AnyCollection,
  stored: StoredRecord,
  work: Work,
  enterprise: EnterpriseRef,
): Promise<object> {
  return (await present(collection, [stored], work, enterprise))[0]!;
}

const adapted = (collection: AnyCollection, sent: unknown, before?: StoredRecord): unknown =>
  collection.adapt && isObject(sent) ? collection.adapt({ body: sent, before }) : sent;

export async function createRecord(
  collection: AnyCollection,
  sent: unknown,
  uploads: readonly UploadedFile[],
  work: Work,
): Promise<object> {
  const shaped = adapted(collection, sent);
  const enterprise =
    collection.scope === 'platform' ? await enterpriseOf(work, 0) : await namedEnterprise(shaped, work);
  if (collection.upsertBy && work.caller.role) {
    const same = await holdByKey(work, collection.core, collection.upsertBy, sent as object, enterprise.enterprise_id);
    // Whoever says that they have found none would replace somebody else's unseen.
    const seen = isObject(sent) && sent['updatedAt'] === null ? 'none' : undefined;
    if (same) return changeRecord(collection, same._id, sent, uploads, work, seen);
  }
  const by = await checkWritable(collection, work, ['CREATE'], enterprise.enterprise_id);
  const { body, files } = await takenOf(collection, work, by, shaped, uploads);
  const draft = await cleanBody(collection.core, body, ownedFields(collection, work), true);
  const known = await sentBefore(collection, draft, work);
  if (known) return reply(collection, known, work, enterprise);
  Object.assign(draft, { ...collection.defaults?.(), ...draft, enterprise });
  Object.assign(draft, await startingFields(collection, work));
  mergeAttributes(collection.attributes ?? [], draft);
  keepSecretFields(collection.core, draft, work.server.signingKey);
  await resolveRelations(collection.core, draft, enterprise.enterprise_id, work);
  await checkRules(collection.core, ['CREATE'], draft, work, enterprise.enterprise_id);
  await keepTranslations(draft, work);
  await storeUploads(collection.core, draft, files, enterprise.enterprise_id, work);
  await checkRecord(collection.core, draft, work);
  await collection.beforeWrite?.({
    draft: draft as Draft<StoredRecord>,
    work,
    files,
    enterpriseId: enterprise.enterprise_id,
  });
  for (const name of unstoredNames(collection.core)) delete draft[name];
  await refuseDuplicates(collection, draft, enterprise.enterprise_id, work);
  const stored = await work.records.insert<StoredRecord>(collection.core, draft);
  await collection.afterWrite?.({ record: stored, work });
  await tellOthers({ record: stored, core: collection.core, work });
  return reply(collection, stored, work, enterprise);
}

/** Changes the fields that the body names and keeps all others. Whoever names the version that they have seen must have seen the last. */
export async function changeRecord(
  collection: AnyCollection,
  id: number,
  received: unknown,
  uploads: readonly UploadedFile[],
  work: Work,
  lastSeen?: string,
): Promise<object> {
  const before = await work.records.hold<StoredRecord>(collection.core, id);
  if (!before) throw notFound();
  const owner = enterpriseIdOf(before);
  const shared = collection.scope === 'shared';
  const enterprise = await (shared ? settingEnterprise(received, owner, work) : enterpriseOf(work, owner));
  if (shared && owner !== 0 && owner !== enterprise.enterprise_id && !isPlatform(work.caller)) throw notFound();
  const seen = shared ? asSeenBy(collection.core, before, enterprise) : before;
  const sent = await withKnownStatus(collection.core, received, enterprise.enterprise_id, work, seen);
  const by = await checkWritable(
    collection,
    work,
    rightsFor(sent, collection.core.statusField),
    shared ? enterprise.enterprise_id : owner,
    before,
  );
  const { body, files } = await takenOf(collection, work, by, adapted(collection, sent, before), uploads, before);
  const changes = await cleanBody(collection.core, body, ownedFields(collection, work), false, before);
  const own = !shared || owner === enterprise.enterprise_id;
  if (lastSeen !== undefined && lastSeen !== seen.updatedAt) throw changedMeanwhile();
  const uploading = files.length ? ['EDIT'] : [];
  await checkRules(
    collection.core,
    [...rulesOfChange(seen as object, changes, collection.core.statusField), ...uploading],
    seen,
    work,
    enterprise.enterprise_id,
  );
  keepSecretFields(collection.core, changes, work.server.signingKey, before);
  await resolveRelations(collection.core, changes, enterprise.enterprise_id, work, seen);
  await keepTranslations(changes, work, seen);
  // The files of a shared record are its owner's, except those that each enterprise sets for itself.
  if (own) await storeUploads(collection.core, changes, files, owner, work, before);
  else await storeUploads(settingsCore(collection.core), changes, files, enterprise.enterprise_id, work, seen);
  mergeAttributes(collection.attributes ?? [], changes, before);
  for (const field of collection.deep ?? [])
    if (changes[field]) changes[field] = merge(before[field as never], changes[field]);
    // A group of settings can't be blank.
    else delete changes[field];
  await checkRecord(collection.core, { ...seen, ...changes }, work, seen);
  await collection.beforeWrite?.({
    draft: changes as Draft<StoredRecord>,
    work,
    before: seen,
    files,
    enterpriseId: enterprise.enterprise_id,
  });
  for (const name of unstoredNames(collection.core)) delete changes[name];
  await refuseDuplicates(collection, { ...before, ...changes }, owner, work, before);
  const stored = await work.records.update<StoredRecord>(
    collection.core,
    id,
    own ? changes : changeSettings(collection, before, changes, enterprise, work),
  );
  await refreshCopies(collection.core, stored, before, work);
  await collection.afterWrite?.({ record: stored, work, before });
  await tellOthers({ record: stored, before, core: collection.core, work });
  return reply(collection, stored, work, enterprise);
}

export async function removeRecord(
  collection: AnyCollection,
  id: number,
  work: Work,
  lastSeen?: string,
): Promise<object> {
  const record = await work.records.hold<StoredRecord>(collection.core, id);
  if (!record) throw notFound();
  await checkWritable(collection, work, ['DELETE'], enterpriseIdOf(record), record);
  await checkRules(collection.core, ['DELETE'], record, work);
  if (lastSeen !== undefined && lastSeen !== record.updatedAt) throw changedMeanwhile();
  await collection.beforeRemove?.({ record, work });
  await refuseWhileUsed(record, collection.core, work);
  await work.records.remove(collection.core, id);
  dropFiles(collection.core, record, work);
  for (const other of work.server.areas.all('collection'))
    await other.otherRemoved?.({ record, core: collection.core, work });
  await collection.afterRemove?.({ record, work });
  return { _id: id };
}
