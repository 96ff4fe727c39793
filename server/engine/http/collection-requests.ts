import { ruleOf } from '../../../domain/records/action-rules.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { changedMeanwhile, given, notAllowed, notFound, notSignedIn, badRequest } from './refusal.ts';
import type { Action, ActionRequest, AnyCollection } from '../records/collection.ts';
import { checkAction } from '../records/access.ts';
import { writeRuleOf, type ActionAccess } from '../records/access-rules.ts';
import { checkRules } from '../records/action-rules.ts';
import { asksForUnused, pickUnused } from '../records/pick-unused.ts';
import { ENTERPRISE_KEY, listRecords, pickRecord, pickRecords, readRecord } from '../records/read-records.ts';
import { changeRecord, createRecord, removeRecord } from '../records/write-records.ts';
import { checkRecord } from '../records/check-record.ts';
import { isObject, takenValues } from '../records/clean-body.ts';
import { present } from '../records/present-records.ts';
import { enterpriseIdOf } from '../records/records.ts';
import { resolveRelations } from '../records/relations.ts';
import { takenFields, takeTransition, transitionsAsked } from '../records/transitions.ts';
import { reportRecords } from '../reports/list-report.ts';
import { inCircle, isPerson, type Caller } from '../session/caller.ts';
import type { Work } from '../work.ts';
import type { RouteRequest } from './route.ts';

const idOf = (text: string | undefined): number | undefined => {
  if (text === undefined || text === '') return undefined;
  const id = Number(text);
  if (!Number.isSafeInteger(id)) throw notFound();
  return id;
};

/** The operation that a write names, if it names one. */
export function actionOf(collection: AnyCollection, query: RouteRequest['query']): Action<StoredRecord> | undefined {
  const name = query['action'];
  if (name === undefined)
    return Object.values(collection.actions ?? {}).find(({ flag }) => flag && query[flag] === 'true');
  if (collection.core.workflow?.transitions.has(name)) return undefined;
  if (!Object.hasOwn(collection.actions ?? {}, name)) throw badRequest('Unknown action');
  return collection.actions![name];
}

/** Turns visitors and guests down before their body is read, where it could say nothing that they may do. */
export function refuseUnread(method: string, collection: AnyCollection, query: RouteRequest['query'], caller: Caller) {
  if (isPerson(caller)) return;
  const action = actionOf(collection, query);
  const actions = action ? [action] : Object.values(collection.actions ?? {}).filter(({ bodyFlag }) => bodyFlag);
  if (
    actions.some(
      ({ openTo }) => openTo && openTo !== 'own' && inCircle(caller, openTo, caller.enterprise.enterprise_id),
    )
  )
    return;
  if (!caller.role) throw notSignedIn();
  const operation = method === 'POST' ? 'create' : method === 'DELETE' ? 'remove' : 'change';
  if (action || writeRuleOf(collection.access, operation) !== 'guests') throw notAllowed();
}

/** An action may answer with its record as the store gave it: the caller still gets only what a read would show. */
const isStored = (result: unknown, id: number): result is StoredRecord =>
  isObject(result) && result['_id'] === id && 'createdAt' in result && !('ID' in result);

const isFieldNames = (takes: object): takes is readonly string[] => Array.isArray(takes);

const readReply = async (collection: AnyCollection, record: StoredRecord, work: Work) =>
  (await present(collection, [record], work, work.caller.enterprise))[0];

/** Which enterprise a request without a record is about. */
function concernedIn({ concerns }: ActionAccess, request: RouteRequest, { caller }: Work): number {
  const named = concerns ? concerns(request) : request.query[ENTERPRISE_KEY];
  const enterpriseId = Number(named ?? caller.enterprise.enterprise_id);
  if (!Number.isSafeInteger(enterpriseId)) throw badRequest('Not an enterprise');
  return enterpriseId;
}

async function run(
  collection: AnyCollection,
  action: Action<never>,
  id: number | undefined,
  request: RouteRequest,
  work: Work,
  writes: boolean,
) {
  if (!work.caller.role && action.openTo !== 'visitors') throw notSignedIn();
  const named = id !== undefined && !action.foreignId;
  const record = named ? await work.records[writes ? 'hold' : 'get'](collection.core, id) : undefined;
  if (named && !record) throw notFound();
  const name = request.query['action'] ?? '';
  const rule = writes ? ruleOf(collection.core, name) : undefined;
  const askedFor = concernedIn(action, request, work);
  const judged = await checkAction(collection, work, { right: rule?.right, ...action }, writes, askedFor, record);
  if (record && writes) {
    if (request.seen !== undefined && request.seen !== record.updatedAt) throw changedMeanwhile();
    await checkRules(collection.core, [name], record, work);
  }
  // What has a rule for its records is done with one of them.
  if (rule && !named) throw badRequest('Which record?');
  const { takes = {} } = action;
  const { body, ...sent } = request;
  const enterpriseId = record ? enterpriseIdOf(record) : askedFor;
  const values = isFieldNames(takes)
    ? await takenFields(collection.core, takes, body, given(record), work)
    : await takenValues(takes, body);
  if (!isFieldNames(takes)) {
    await resolveRelations({ fields: takes }, values, enterpriseId, work, {});
    await checkRecord({ fields: takes }, values, work);
  }
  // An enterprise that the query names besides a record of another one has not been judged.
  const query = { ...sent.query };
  if (ENTERPRISE_KEY in query && !action.concerns) query[ENTERPRISE_KEY] = String(judged);
  const asked = { ...sent, query, work, id, record, enterpriseId, values };
  const result = await action.run(asked as unknown as ActionRequest<never>);
  return record && isStored(result, record._id) ? readReply(collection, result, work) : result;
}

export async function answerRead(
  collection: AnyCollection,
  idText: string | undefined,
  request: RouteRequest,
  work: Work,
): Promise<unknown> {
  const { query } = request;
  const id = idOf(idText);
  const type = query['type'] ?? '';
  const read = Object.hasOwn(collection.reads ?? {}, type)
    ? collection.reads![type]
    : Object.values(collection.reads ?? {}).find(
        ({ flag, answers }) => (flag && query[flag] === 'true') || answers?.(query),
      );
  if (read) return run(collection, read as Action<never>, id, request, work, false);
  if (type === 'report' && id === undefined) return reportRecords(collection, query, work);
  const picking = query['type'] === 'drop';
  if (id === undefined && picking && asksForUnused(query)) return pickUnused(collection, query, work);
  if (id === undefined) return picking ? pickRecords(collection, query, work) : listRecords(collection, query, work);
  return picking ? pickRecord(collection, id, query, work) : readRecord(collection, id, query, work);
}

export async function answerWrite(
  method: string,
  collection: AnyCollection,
  idText: string | undefined,
  request: RouteRequest,
  work: Work,
): Promise<unknown> {
  const { body, files, query } = request;
  const inBody = collection.idInBody && method === 'PUT' ? String(body['_id'] ?? '') : undefined;
  const id = idOf(idText || inBody);
  const action = actionOf(collection, query);
  if (action) return run(collection, action as Action<never>, id, request, work, true);
  const flagged = Object.entries(collection.actions ?? {}).find(
    ([, { bodyFlag }]) => bodyFlag && body[bodyFlag] === true,
  );
  if (flagged && id !== undefined && query['action'] === undefined)
    return answerWrite(method, collection, idText, { ...request, query: { ...query, action: flagged[0] } }, work);
  if (!work.caller.role) throw notSignedIn();
  if (collection.readOnly) throw notAllowed('A view is read only');
  const isChange = method === 'PUT' || method === 'PATCH';
  const transitions = transitionsAsked(collection.core, query['action'], isChange ? body : {});
  if (transitions.length) {
    if (id === undefined) throw badRequest('Which record?');
    return takeTransition(collection, id, transitions, body, work, request.seen);
  }
  if (method === 'POST') return createRecord(collection, body, files, work);
  if (id === undefined) throw badRequest('Which record?');
  return method === 'DELETE'
    ? removeRecord(collection, id, work, request.seen)
    : changeRecord(collection, id, body, files, work, request.seen);
}
