import type { RightsField } from '../../../domain/constants/rights.ts';
import type { Wanted } from '../../../domain/records/criteria.ts';
import type { AnyCore, CoreOf } from '../../../domain/records/record-core.ts';
import type { FieldPath, FieldSpecs, ValuesOf } from '../../../domain/records/fields.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import type { IncomingFile } from '../files/incoming-files.ts';
import type { FilePlace } from '../files/stored-files.ts';
import type { Heading } from '../reports/headings.ts';
import type { Work } from '../work.ts';
import type { Fault } from '../../../domain/records/rules.ts';
import { checkAccess, checkConcerns, type Access, type ActionAccess } from './access-rules.ts';
import type { AttributeLists } from './attribute-merge.ts';
import type { Condition } from './conditions.ts';
import type {
  Adapt,
  AfterWrite,
  BeforeRemove,
  BeforeWrite,
  BorrowedFiles,
  Complete,
  Filter,
  Hidden,
  MemberAdded,
  MemberLeaving,
  OnTransition,
  EnterpriseAdded,
  OtherWritten,
  OtherRemoved,
  Present,
  Visible,
} from './hooks.ts';

/**
 * Whose records they are. `tenant`: an enterprise's own; platform roles see all of them at enterprise 0.
 * `settings`: an enterprise's own too, but enterprise 0 has its own like any other. `platform`: the platform's, read by
 * all. `shared`: the platform's and the enterprise's own, with each enterprise's settings of a record kept beside it.
 */
export type Scope = 'tenant' | 'settings' | 'platform' | 'shared';

export type Draft<T> = Partial<T> & { _id?: number; enterprise?: EnterpriseRef };

interface ActionOptions {
  /** Long-running: opens its own transactions, so that it doesn't block other requests. */
  readonly ownTransactions?: boolean;
  /** The id in the address names something else than a record of this collection. */
  readonly foreignId?: boolean;
  /** A further way to ask for it: this key of the query is "true". */
  readonly flag?: string;
  /** Or, for a read, the query has a shape that no flag describes. */
  readonly answers?: (query: Readonly<Record<string, string>>) => boolean;
  /** Or this key of the body is `true`, in a change of one record that names no other action. */
  readonly bodyFlag?: string;
}

/** Only `action()` makes this, so that `run` knows the types of what it takes. */
declare const isTyped: unique symbol;
type Takes = (readonly string[] | FieldSpecs) & { readonly [isTyped]: true };

/** An operation beside reading and writing: `?action=name` on a record, a collection or a read with `?type=name`. */
export type Action<T> = ActionAccess &
  ActionOptions & { readonly takes?: Takes; run(request: ActionRequest<T>): Promise<unknown> };

type Taking<T, Sent, Values> = ActionAccess &
  ActionOptions & { readonly takes: Sent; run(request: ActionRequest<T, Values>): Promise<unknown> };

/**
 * An action that takes something of the request's body: fields of its own, or the record's by their names. They are
 * checked as they are declared, and nothing else is read.
 */
export function action<T, const Sent extends FieldSpecs>(declaration: Taking<T, Sent, ValuesOf<Sent>>): Action<T>;
export function action<T, const Name extends keyof T & string>(
  declaration: Taking<T, readonly Name[], Partial<Pick<T, Name>>>,
): Action<T>;
export function action<T>(declaration: object): Action<T> {
  return declaration as Action<T>;
}

export interface ActionRequest<T, Values = undefined> {
  readonly work: Work;
  readonly id?: number;
  /** The record, for an action on one. */
  readonly record?: T;
  /** The enterprise in which the caller's right was checked: the record's, or the one that the request concerns. */
  readonly enterpriseId: number;
  /** What it takes, checked. */
  readonly values: Values;
  readonly query: Readonly<Record<string, string>>;
  readonly files: readonly UploadedFile[];
  readonly origin: string;
  readonly ip: string;
}

export interface UploadedFile extends IncomingFile {
  readonly part: string;
  readonly name: string;
  /** Its place among the request's parts of the same name. */
  readonly position: number;
}

/** A text of the app, and what it says in English. */
export type ImportRemark = Fault & { readonly message: string };

export interface ImportOptions<T, Path extends string = FieldPath<T>> {
  /** The columns that together tell which record a row is about. */
  readonly key: readonly Path[];
  /** Key columns included. "lines.name" fills lines of a list, one row each. */
  readonly columns: readonly Path[];
  /** For the template's filled-in row, where a column's field doesn't tell what to write. */
  readonly example?: { readonly [path in Path]?: string | number };
  /** `complete` lays rows over the stored lines. So each row of a change can succeed or fail by itself. */
  readonly mergesLines?: true;
  /** Puts what a row says into the record's own fields, such as the ids of what it names. */
  complete?(row: Complete<T>): void | Promise<void>;
  /** Adds what a new record needs where its row says nothing. An update changes nothing that its row doesn't name. */
  completeNew?(row: Complete<T>): void | Promise<void>;
  /** What the report says of a new record besides, though nothing is wrong with it. */
  remark?(row: Complete<T>): Promise<ImportRemark | undefined>;
  /**
   * What a row changes of the record that its key names already, so that a list can be brought in again. Without an answer
   * the row is about a new record.
   */
  renew?(row: { readonly draft: Draft<T>; readonly stored: T }): Partial<T> | undefined;
  /** Which codes the report proposes for a column that took none. */
  readonly proposes?: { readonly [path in Path]?: (code: string) => boolean };
}

export interface CollectionOptions<
  T extends object,
  Name extends string = keyof T & string,
  Path extends string = FieldPath<T>,
> {
  /** Other names under which callers reach the collection. */
  readonly aliases?: readonly string[];
  readonly scope?: Scope;
  /** Its records can be written while their enterprise is inactive. */
  readonly whileInactive?: true;
  readonly access?: Access<T, Name>;
  /** Fields that this caller is not shown of a record; without `record`, those that lists in `listedIn` can't be asked about. */
  hidden?(asked: Hidden<T>): readonly Name[] | Promise<readonly Name[]>;
  /** Fields that lists can't be filtered or sorted by, since `present` leaves out parts of them. */
  readonly unsearchable?: readonly Name[];
  /** A POST whose values at these paths an enterprise has already changes that record. */
  readonly upsertBy?: readonly Path[];
  readonly attributes?: readonly AttributeLists[];
  /** Collections whose records replies show too: a write to one of them makes the app read this one again. */
  readonly follows?: readonly AnyCore[];
  /** Fields whose nested values are merged instead of replaced. */
  readonly deep?: readonly Name[];
  /** Which member of a shared record's `non_zero_enterprise_settings` lets an enterprise change which of its settings. */
  readonly settingSwitches?: { readonly [field in Name]?: string };
  defaults?(): Partial<T>;
  /** "path$1" or "path$-1"; newest first when not given. */
  readonly sort?: string;
  /** Sort paths that callers send, and what they stand for. */
  readonly sortAs?: Readonly<Record<string, Path>>;
  /** Query keys that are no paths, and what they ask for. */
  readonly filters?: Readonly<Record<string, (asked: Filter) => Condition | Promise<Condition> | undefined>>;
  /** Moments that are worked out for each reply. So does an advanced search by them, for each record: there must be few. */
  computed?(record: T, work: Work): Partial<T>;
  /** Its records stand for conditions: any list's `condition={"<this path>":<id>}` asks for that of one of them. */
  narrowsLists?(asked: { id: number; listed: AnyCollection; work: Work }): Promise<Condition>;
  /** Which records pick lists offer, besides enabled ones, and the fields they carry. */
  readonly pick?: {
    readonly where?: Partial<Record<Path, Wanted>>;
    readonly fields?: readonly Name[];
    /** Paths that they may be filtered by, besides the fields they carry. */
    readonly by?: readonly Path[];
    readonly sort?: string;
  };
  /** Of shared records: the ids of those that this enterprise uses although others keep them, such as its parent. */
  borrowed?(asked: { work: Work; enterpriseId: number }): Promise<readonly number[]>;
  /** Narrows what this caller may see, change, delete or act on. */
  visible?(asked: Visible): Condition | undefined | Promise<Condition | undefined>;
  /** The query keys with which its page lists all that the caller may see, where a bare list shows less. Reports send them. */
  readonly listedWith?: Readonly<Record<string, string>>;
  /** Its records belong to one of another collection, and are seen by those who may read that. Lists name it by `by`. */
  readonly inside?: { readonly collection: string; readonly by: Name };
  /** A PUT without an id in its address names the record in its body. */
  readonly idInBody?: boolean;
  /** Rewrites the body of a create or a change before anything is checked, for senders whose shape is not the record's. */
  adapt?(sent: Adapt<T>): Record<string, unknown>;
  /** Checks and completes what is about to be stored. */
  beforeWrite?(write: BeforeWrite<T>): void | Promise<void>;
  /** By transition, in place of `beforeWrite`: its further checks and effects. May add to the changes. */
  readonly onTransition?: Readonly<Record<string, { take(change: OnTransition<T>): void | Promise<void> }['take']>>;
  afterWrite?(write: AfterWrite<T>): void | Promise<void>;
  beforeRemove?(removal: BeforeRemove<T>): void | Promise<void>;
  /** Called last, when all that hung on the record is gone: for telling people. */
  afterRemove?(removal: BeforeRemove<T>): void | Promise<void>;
  /** Called when a record of any collection is made or edited, for what follows from one of an area that doesn't know this one. */
  otherWritten?(written: OtherWritten): void | Promise<void>;
  /** Called when a record of any collection is removed, for data attached to all kinds. */
  otherRemoved?(removal: OtherRemoved): void | Promise<void>;
  /** There is a new enterprise: for the records of this collection that each has from the start. */
  enterpriseAdded?(added: EnterpriseAdded): void | Promise<void>;
  /** Somebody has joined an enterprise: for what each of its people has from the start. */
  memberAdded?(joined: MemberAdded): void | Promise<void>;
  /** A profile is about to be inactivated: for what must not be left without its keeper. */
  memberLeaving?(leaving: MemberLeaving): Promise<void>;
  /**
   * Adds to records what the rules of their actions read besides what is stored, such as the caller's own part. Replies
   * carry it, too.
   */
  forRules?(asked: Present<T>): void | Promise<void>;
  /** Completes records for a reply: all rows at once, so that one read can serve them all. */
  present?(reply: Present<T>): void | Promise<void>;
  /** Other records' private files that replies show with this one: whoever reads it gets them, below `passFolder`. */
  borrowedFiles?(shown: BorrowedFiles<T>): Promise<readonly FilePlace[]>;
  /** What may come in from workbooks, whose first row names the fields. */
  readonly import?: ImportOptions<T, Path>;
  /** The workbook of `?type=report`: the heading of each column by its path. Who may list may have it, unless it names a right. */
  readonly report?: {
    readonly title: Heading;
    readonly columns: { readonly [path in Path]?: Heading };
    readonly right?: RightsField;
  };
  readonly actions?: Readonly<Record<string, Action<T>>>;
  /** Special reads by `?type=name`. */
  readonly reads?: Readonly<Record<string, Action<T>>>;
}

export interface Collection<
  T extends object,
  Name extends string = keyof T & string,
  Path extends string = FieldPath<T>,
> extends CollectionOptions<T, Name, Path> {
  readonly provides: 'collection';
  readonly core: CoreOf<T>;
  /** A view's name below "api/v1/"; its core names the collection that stores the records. */
  readonly servedAs?: string;
  readonly readOnly?: boolean;
}

/** A collection whose records' type does not matter here. */
export type AnyCollection = Collection<StoredRecord, string, string>;

/** Lists can be asked for one state of the workflow: `?status=REQUESTED`. */
function stateFilter({ workflow }: AnyCore): CollectionOptions<object>['filters'] {
  if (!workflow?.field) return {};
  const path = workflow.lookup ? `${workflow.field}.lookup_name` : workflow.field;
  return { [workflow.field]: ({ value }) => ({ path, is: value }) };
}

/** Makes a record kind available below "api/v1/"; a file that exports one as its default is found by itself. */
export const collection = <T extends object>(core: CoreOf<T>, options: CollectionOptions<T> = {}): Collection<T> => {
  checkAccess(core.path, options.access);
  checkConcerns(core.path, options.actions ?? {});
  return { provides: 'collection', core, ...options, filters: { ...stateFilter(core), ...options.filters } };
};
