export type Method = 'POST' | 'PUT' | 'PATCH' | 'DELETE';

export interface ReadOptions {
  /** Asks the server even when the reply is cached. */
  readonly fresh?: boolean;
  /** How long the reply is cached; 100 seconds when not given. */
  readonly seconds?: number;
  /** Neither cached nor waited for with the loader. */
  readonly quiet?: boolean;
  /** For a download. It is quiet, too. */
  readonly as?: 'blob';
  /** False sends no token, as before a sign-in. Such reads are quiet, too. */
  readonly signedIn?: boolean;
}

export interface WriteOptions {
  /** False sends no token. */
  readonly signedIn?: boolean;
  /** The `updatedAt` of the record that is changed. If somebody else has changed it since, the server refuses. */
  readonly seen?: string;
  /** Makes a record. Sent again, it would make a second one. */
  readonly adds?: boolean;
}

export interface FileOptions {
  /** When not given, JSON comes from the bucket of published files, if there is one, and all else from the media. */
  readonly from?: 'bucket' | 'media';
  readonly as?: 'json' | 'text' | 'blob';
}
