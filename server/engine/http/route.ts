import type { Readable } from 'node:stream';
import type { UploadedFile } from '../records/collection.ts';
import type { Work } from '../work.ts';
import type { FormPart } from './read-form.ts';

export interface RouteRequest {
  /** The server's address as the caller reached it, ending in "/". Not for mails: callers choose it. */
  readonly origin: string;
  /** Where the request came from. */
  readonly ip: string;
  /** The browser's user agent. */
  readonly agent?: string;
  /** When the record was last changed, as far as the sender knows. */
  readonly seen?: string;
  readonly params: Readonly<Record<string, string>>;
  readonly query: Readonly<Record<string, string>>;
  readonly body: Record<string, unknown>;
  readonly files: readonly UploadedFile[];
  /** The parts of a form, for requests in which their order counts. */
  readonly parts?: readonly FormPart[];
}

/** A file that a reply sends instead of JSON. */
export class FileReply {
  readonly data: Buffer | Readable;
  readonly type: string;
  readonly name?: string;

  constructor(data: Buffer | Readable, type: string, name?: string) {
    this.data = data;
    this.type = type;
    this.name = name;
  }
}

/** The only script of such a page: it posts the form without a press. */
export const POST_AT_ONCE = 'document.forms[0].submit()';

/** A page that the server draws itself. It may post forms, but runs no other scripts. */
export class PageReply {
  readonly html: string;

  constructor(html: string) {
    this.html = html;
  }
}

/** Sends the browser on to another address, after a form post. */
export class Redirect {
  readonly location: string;

  constructor(location: string) {
    this.location = location;
  }
}

/** A request that belongs to no collection. */
export interface Route {
  readonly provides: 'route';
  readonly method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Below the server's address, such as "api/v1/assetsdata". */
  readonly path: string;
  /** Answers callers without a session, too. */
  readonly anonymous?: boolean;
  /** Long-running: opens its own short transactions, so that it doesn't block other requests. */
  readonly ownTransactions?: boolean;
  handle(work: Work, request: RouteRequest): Promise<unknown>;
}

export const route = (
  method: Route['method'],
  path: string,
  declaration: Omit<Route, 'provides' | 'method' | 'path'>,
): Route => ({ provides: 'route', method, path, ...declaration });
