import { lookupCode, type LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { ReferenceSpec } from '../../../domain/records/fields.ts';
import { copiesOf } from '../../../domain/records/reference-values.ts';
import type { LookupRef, StoredRecord } from '../../../domain/records/references.ts';
import { badRequest, notAllowed } from '../http/refusal.ts';
import { mayActIn } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { ownedOrShared, showsFields } from './access.ts';
import type { AnyCollection } from './collection.ts';
import type { Condition } from './conditions.ts';
import { enterpriseIdOf } from './records.ts';
import { lockAgainstRemoval, lockAllAgainstRemoval } from './uses.ts';

const isScalar = (value: unknown) => typeof value === 'string' || typeof value === 'number';

const keyOf = (spec: ReferenceSpec, asked: readonly Condition[]) =>
  JSON.stringify([spec.view ?? spec.to, spec.anyEnterprise, spec.copy, asked]);

/** What the fields that a reference's choice depends on hold. */
type Cascade = readonly [path: string, value: string][];

const conditionsOf = (cascade: Cascade) => cascade.map(([path, is]) => ({ path, is }));
const narrowing = ({ strict }: ReferenceSpec, cascade: Cascade) => (strict === false ? [] : conditionsOf(cascade));

/** Finds the records that one write names, each once. One that the caller can't reach is not found. */
export class NamedRecords {
  readonly #work: Work;
  readonly #enterpriseId: number;
  readonly #found = new Map<string, StoredRecord | undefined>();
  readonly #codes = new Map<number, LookupCode | undefined>();

  constructor(work: Work, enterpriseId: number) {
    this.#work = work;
    this.#enterpriseId = enterpriseId;
  }

  /** By its id or, without one, by the copy that the reference is declared to be found `by`. */
  async find(spec: ReferenceSpec, id: unknown, name: unknown, cascade: Cascade): Promise<StoredRecord | undefined> {
    const wanted = id ?? name;
    if (!isScalar(wanted)) return undefined;
    const path = id === undefined ? copiesOf(spec).find(([key]) => key === spec.by)![1] : '_id';
    const asked = [{ path, is: wanted }, ...(id === undefined ? conditionsOf(cascade) : narrowing(spec, cascade))];
    const key = keyOf(spec, asked);
    if (!this.#found.has(key)) this.#found.set(key, await this.#read(spec, asked));
    return this.#found.get(key);
  }

  /** Reads many records at once, which `find` then hands out. A few queries for each would keep the others waiting. */
  async preload(spec: ReferenceSpec, sent: readonly unknown[], cascade: Cascade): Promise<void> {
    const ids = [...new Set(sent.filter(isScalar).map(Number).filter(Number.isSafeInteger))];
    if (ids.length < 2) return;
    const { target, reachable } = await this.#within(spec);
    const narrowed = narrowing(spec, cascade);
    const all = [{ path: '_id', is: ids }, ...narrowed, ...reachable];
    const found = await this.#work.records.find(target.core, { all });
    const shown: number[] = [];
    for (const record of found) if (await this.#isOpen(spec, target, record)) shown.push(record._id);
    await lockAllAgainstRemoval(shown, this.#work);
    for (const record of await this.#work.records.find(target.core, { path: '_id', is: shown }))
      for (const is of [record._id, String(record._id)])
        this.#found.set(keyOf(spec, [{ path: '_id', is }, ...narrowed]), record);
  }

  /**
   * The code with this id, or of this name where no code has the id. One of another type or tenant is not found. It comes
   * with its description where the sender shows that.
   */
  async code(type: string, { lookup_id, lookup_name, description }: LookupRef): Promise<LookupRef | undefined> {
    const { records, caller } = this.#work;
    const owners = [0, this.#enterpriseId];
    if (!this.#codes.has(lookup_id)) this.#codes.set(lookup_id, await records.get(lookupCode, lookup_id));
    const code =
      this.#codes.get(lookup_id) ??
      (await records.first(lookupCode, {
        all: [
          { path: 'enterprise.enterprise_id', is: owners },
          { path: 'lookupType.lookup_type_name', is: type },
          { path: 'lookup_name', is: typeof lookup_name === 'string' ? [lookup_name] : [] },
        ],
      }));
    if (code?.lookupType.lookup_type_name !== type) return undefined;
    const owner = enterpriseIdOf(code);
    const isOffered = owners.includes(owner) || mayActIn(caller, owner);
    if (!isOffered) return undefined;
    const found = { lookup_id: code._id, lookup_name: code.lookup_name };
    return description === undefined ? found : { ...found, description: code.description };
  }

  /** Where a reference looks for its records. */
  async #within({ to, view = to, anyEnterprise }: ReferenceSpec) {
    const target = this.#work.server.collection(view);
    if (!target) throw new Error(`No collection ${view}`);
    const visible = await target.visible?.({ work: this.#work, picking: true });
    const isOwned = target.scope !== 'platform' && !anyEnterprise;
    const reachable: Condition[] = [
      ...(isOwned ? [await ownedOrShared(target, this.#work, this.#enterpriseId)] : []),
      ...(visible ? [visible] : []),
    ];
    return { target, reachable };
  }

  #ownersIn = (target: AnyCollection) => (target.scope === 'shared' ? [0, this.#enterpriseId] : [this.#enterpriseId]);

  /** The reply carries the copies, so a reference would otherwise be a way to read any collection. */
  async #isOpen(spec: ReferenceSpec, target: AnyCollection, record: StoredRecord): Promise<boolean> {
    // The others are found among the enterprise's own alone.
    const isAnybodys = spec.anyEnterprise && target.scope !== 'platform';
    const owner = enterpriseIdOf(record);
    if (isAnybodys && !this.#ownersIn(target).includes(owner) && !mayActIn(this.#work.caller, owner)) return false;
    const copied = copiesOf(spec).map(([, path]) => path);
    if (copied.length && !(await showsFields(target, this.#work, record, copied)))
      throw notAllowed(`The writer is not shown what a reference copies from ${spec.to}`, 'IMPORTS.NOT_SHOWN');
    return true;
  }

  async #read(spec: ReferenceSpec, asked: readonly Condition[]): Promise<StoredRecord | undefined> {
    const { target, reachable } = await this.#within(spec);
    const work = this.#work;
    const [record, namesake] = await work.records.find(target.core, { all: [...asked, ...reachable] }, { limit: 2 });
    if (!record || !(await this.#isOpen(spec, target, record))) return undefined;
    if (namesake) throw badRequest('Several records are called so', { text: 'IMPORTS.SEVERAL' });
    await lockAgainstRemoval(record._id, work);
    // It may have been removed while this write waited for the lock.
    return work.records.get(target.core, record._id);
  }
}
