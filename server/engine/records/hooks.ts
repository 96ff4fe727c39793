import type { ManagedProfile, UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, StoredRecord } from '../../../domain/records/references.ts';
import type { Work } from '../work.ts';
import type { Draft, UploadedFile } from './collection.ts';
import type { ListRequest } from './list-request.ts';

/** What each hook of a collection is given: one object, in which a name means the same in all of them. */
interface Hook {
  readonly work: Work;
}

interface RecordHook<T> extends Hook {
  readonly record: T;
}

export interface BeforeWrite<T> extends Hook {
  /** What is about to be stored: a new record, or the changes. */
  readonly draft: Draft<T>;
  /** The stored record, on a change. */
  readonly before?: T;
  /** The files that came with the write, for those that no field declares. */
  readonly files: readonly UploadedFile[];
  /** The enterprise that the write is for. */
  readonly enterpriseId: number;
}

export interface OnTransition<T> extends Hook {
  readonly draft: Draft<T>;
  readonly before: T;
}

export interface AfterWrite<T> extends RecordHook<T> {
  readonly before?: T;
}

export type BeforeRemove<T> = RecordHook<T>;

export type BorrowedFiles<T> = RecordHook<T>;

export interface Adapt<T> {
  readonly body: Record<string, unknown>;
  readonly before?: T;
}

export interface Complete<T> extends Hook {
  readonly draft: Draft<T>;
  /** The importer's. */
  readonly language: string;
  /** Where the import was called from, if that tells more than its collection. */
  readonly page?: string;
}

export interface Present<T> extends Hook {
  readonly records: T[];
  /** Only for lists. */
  readonly request?: ListRequest;
}

export interface Hidden<T> extends Hook {
  readonly record?: T;
  /** The enterprise of the record or of the list, in which the caller's role counts. */
  readonly listedIn: number;
}

export interface Visible extends Hook {
  /** For a pick list. */
  readonly picking: boolean;
  /** For any list. */
  readonly query?: Readonly<Record<string, string>>;
  /** When one record is opened. */
  readonly record?: StoredRecord;
}

export interface Filter extends Hook {
  readonly value: string;
  readonly request: ListRequest;
}

export interface OtherRemoved extends RecordHook<StoredRecord> {
  readonly core: AnyCore;
}

export interface OtherWritten extends OtherRemoved {
  /** Nothing when the record is new. */
  readonly before?: StoredRecord;
}

export interface EnterpriseAdded extends Hook {
  readonly enterprise: EnterpriseRef;
}

export interface MemberAdded extends Hook {
  readonly profile: UserProfile;
}

export interface MemberLeaving extends MemberAdded {
  /** The request's body. */
  readonly sent: Pick<ManagedProfile, 'dependent_groups'>;
}

/** What a function in `access` is asked about. */
export interface WriteRequest<T> extends Hook {
  readonly enterpriseId: number;
  readonly record?: T;
}
