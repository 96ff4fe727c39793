import type { RightsField } from '../../../domain/constants/rights.ts';
import type { AnyCore, CoreOf, Criterion, FieldPath, RecordCore } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import type { Work } from '../work.ts';
import type { Condition } from './conditions.ts';
import type { ListRequest } from './list-request.ts';

/** What callers may do with a collection, beyond belonging to the record's enterprise. */
export interface Access {
  /** `members` (default): all who are signed in. `right`: who has the page's VIEW right; pick lists stay open to members. `own`: one's own records, and those with the right. */
  readonly read?: 'members' | 'right' | 'own';
  /** `right` (default): who has the page's right. `own`: anyone their own records, others by right. `platform`: platform roles. `nobody`: only the server itself. A function decides for itself. */
  readonly write?: 'right' | 'own' | 'platform' | 'nobody' | ((work: Work, enterpriseId: number, record?: object) => boolean | Promise<boolean>);
  /** Guests read the records although the page is not theirs: banners, labels. */
  readonly guestsRead?: boolean;
  /** Guests may make records; otherwise they only read. */
  readonly guestsCreate?: boolean;
  /** Pick lists are open to visitors who have not signed in. */
  readonly openPicks?: boolean;
  /** Whole lists are open to them too: for what everybody may know. */
  readonly openLists?: boolean;
}

/**
 * Whose records they are. `tenant`: an enterprise's own; platform roles see all of them at enterprise 0.
 * `settings`: an enterprise's own too, but enterprise 0 has its own like any other. `platform`: the platform's, read by
 * all. `shared`: the platform's and the enterprise's own, with each enterprise's settings of a record kept beside it.
 */
export type Scope = 'tenant' | 'settings' | 'platform' | 'shared';

export type Draft<T> = Partial<T> & { _id?: number; enterprise?: EnterpriseRef };

/** An operation beside reading and writing: `?action=name` on a record, a collection or a read with `?type=name`. */
export interface Action<T> {
  /** The right it needs; members may run an action without one. */
  readonly right?: RightsField;
  readonly guests?: boolean;
  /** Runs without a session. */
  readonly anonymous?: boolean;
  /** Opens transactions of its own, so that nobody waits while it takes its time. */
  readonly ownTransactions?: boolean;
  /** The id in the address names something else than a record of this collection. */
  readonly foreignId?: boolean;
  run(work: Work, request: ActionRequest<T>): Promise<unknown>;
}
export interface ActionRequest<T> {
  readonly id?: number;
  /** The record, for an action on one. */
  readonly record?: T;
  readonly body: Record<string, unknown>;
  readonly query: Readonly<Record<string, string>>;
  readonly files: readonly UploadedFile[];
  readonly origin: string;
  readonly ip: string;
}

export interface UploadedFile {
  readonly part: string;
  readonly name: string;
  readonly data: Buffer;
  /** Its place among the request's parts of the same name. */
  readonly position: number;
}

export interface ImportOptions<T> {
  /** The columns that together tell which record a row is about. */
  readonly key: readonly FieldPath<T>[];
  /** Key columns included. "lines.name" fills lines of a list, one row each. */
  readonly columns: readonly FieldPath<T>[];
  /** Adds what a row only implies, such as the ids of what it names. */
  complete?(draft: Draft<T>, work: Work): void | Promise<void>;
}

export interface CollectionOptions<T extends object> {
  /** Other names under which callers reach the collection. */
  readonly aliases?: readonly string[];
  readonly scope?: Scope;
  readonly access?: Access;
  /** Fields that only the server writes. */
  readonly owned?: readonly (keyof T & string)[];
  /** Fields that lists can't be asked about, since this caller is not shown them. */
  hidden?(work: Work): readonly (keyof T & string)[] | Promise<readonly (keyof T & string)[]>;
  /** Fields whose nested values are merged instead of replaced. */
  readonly deep?: readonly (keyof T & string)[];
  /** Which member of a shared record's `non_zero_enterprise_settings` lets an enterprise change which of its settings. */
  readonly settingSwitches?: { readonly [field in keyof T & string]?: string };
  defaults?(work: Work): Partial<T>;
  /** "path$1" or "path$-1"; newest first when not given. */
  readonly sort?: string;
  /** Sort paths that callers send, and what they stand for. */
  readonly sortAs?: Readonly<Record<string, FieldPath<T>>>;
  /** Query keys that are no paths, and what they ask for. */
  readonly filters?: Readonly<Record<string, (value: string, work: Work, request: ListRequest) => Condition | Promise<Condition> | undefined>>;
  /** Which records pick lists offer, besides enabled ones, and the fields they carry. */
  readonly pick?: { readonly where?: Criterion<T>; readonly fields?: readonly (keyof T & string)[]; readonly sort?: string };
  /** Narrows what this caller may see; `picking` when it is for a pick list, `query` when for any list. */
  visible?(work: Work, picking: boolean, query?: Readonly<Record<string, string>>): Condition | undefined | Promise<Condition | undefined>;
  /** Checks and completes what is about to be stored; `before` is the stored record on a change. */
  beforeWrite?(draft: Draft<T>, work: Work, before?: T): void | Promise<void>;
  afterWrite?(record: T, work: Work, before?: T): void | Promise<void>;
  beforeRemove?(record: T, work: Work): void | Promise<void>;
  /** A record of any collection has been removed: for what hangs on records of all kinds. */
  otherRemoved?(record: StoredRecord, core: AnyCore, work: Work): void | Promise<void>;
  /** Completes records for a reply: all rows at once, so that one read can serve them all. */
  present?(records: T[], work: Work, request?: ListRequest): void | Promise<void>;
  /** What may come in from workbooks, whose first row names the fields. */
  readonly import?: ImportOptions<T>;
  readonly actions?: Readonly<Record<string, Action<T>>>;
  /** Special reads by `?type=name`. */
  readonly reads?: Readonly<Record<string, Action<T>>>;
}

export interface Collection<T extends object = StoredRecord> extends CollectionOptions<T> {
  readonly provides: 'collection';
  readonly core: CoreOf<T>;
}

/** Makes a record kind available below "api/v1/"; a file that exports one as its default is found by itself. */
export const collection = <T extends object>(core: RecordCore<T>, options: CollectionOptions<T> = {}): Collection<T> => ({
  provides: 'collection',
  core,
  ...options,
});
