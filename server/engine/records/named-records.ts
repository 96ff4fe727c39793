import { lookupCode, type LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { ReferenceSpec } from '../../../domain/records/fields.ts';
import { copiesOf } from '../../../domain/records/reference-values.ts';
import type { LookupRef, StoredRecord } from '../../../domain/records/references.ts';
import { notAllowed } from '../http/refusal.ts';
import { mayActIn } from '../session/caller.ts';
import type { Work } from '../work.ts';
import { showsFields } from './access.ts';
import type { Condition } from './conditions.ts';
import { enterpriseIdOf } from './records.ts';
import { lockAgainstRemoval } from './uses.ts';

const isScalar = (value: unknown) => typeof value === 'string' || typeof value === 'number';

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
  async find(
    spec: ReferenceSpec,
    id: unknown,
    name: unknown,
    cascade: readonly [path: string, value: string][],
  ): Promise<StoredRecord | undefined> {
    const wanted = id ?? name;
    if (!isScalar(wanted)) return undefined;
    const path = id === undefined ? copiesOf(spec).find(([key]) => key === spec.by)![1] : '_id';
    const narrowed = id === undefined || spec.strict !== false ? cascade : [];
    const asked = [{ path, is: wanted }, ...narrowed.map(([path, is]) => ({ path, is }))];
    const key = JSON.stringify([spec.view ?? spec.to, spec.anyEnterprise, spec.copy, asked]);
    if (!this.#found.has(key)) this.#found.set(key, await this.#read(spec, asked));
    return this.#found.get(key);
  }

  /** The code with this id, or of this name where no code has the id. One of another type or tenant is not found. */
  async code(type: string, { lookup_id, lookup_name }: LookupRef): Promise<LookupRef | undefined> {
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
    return isOffered ? { lookup_id: code._id, lookup_name: code.lookup_name } : undefined;
  }

  async #read(spec: ReferenceSpec, asked: readonly Condition[]): Promise<StoredRecord | undefined> {
    const { to, view = to, anyEnterprise } = spec;
    const work = this.#work;
    const target = work.server.collection(view);
    if (!target) throw new Error(`No collection ${view}`);
    const isEverybodys = target.scope === 'platform';
    const owners = target.scope === 'shared' ? [0, this.#enterpriseId] : [this.#enterpriseId];
    const visible = await target.visible?.({ work, picking: true });
    const all = [
      ...asked,
      ...(isEverybodys || anyEnterprise ? [] : [{ path: 'enterprise.enterprise_id', is: owners }]),
      ...(visible ? [visible] : []),
    ];
    const [record, namesake] = await work.records.find(target.core, { all }, { limit: 2 });
    if (!record || namesake) return undefined;
    const owner = enterpriseIdOf(record);
    if (!isEverybodys && !owners.includes(owner) && !mayActIn(work.caller, owner)) return undefined;
    // The reply carries the copies, so a reference would otherwise be a way to read any collection.
    const copied = copiesOf(spec).map(([, path]) => path);
    if (copied.length && !(await showsFields(target, work, record, copied)))
      throw notAllowed(`The writer is not shown what a reference copies from ${to}`);
    await lockAgainstRemoval(record._id, work);
    // It may have been removed while this write waited for the lock.
    return work.records.get(target.core, record._id);
  }
}
