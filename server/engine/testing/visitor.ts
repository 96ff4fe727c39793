import type { ListReply, ServerError } from '../../../domain/records/list-reply.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';

/** What the server answered, be it a reply or a refusal. */
export interface Answer {
  readonly status: number;
  readonly headers: Headers;
  readonly body: unknown;
}

/** A file to send: its part's name, its own name and what it holds. */
export type Part = readonly [part: string, name: string, data: string | Uint8Array<ArrayBuffer>];

/** Talks to a server as the app does. Paths start below "api/v1/". */
export class Visitor {
  readonly address: string;
  readonly token?: string;

  constructor(address: string, token?: string) {
    this.address = address;
    this.token = token;
  }

  /** Sends anything and gives whatever comes back. */
  async ask(
    method: string,
    path: string,
    body?: object | string,
    headers: Readonly<Record<string, string>> = {},
  ): Promise<Answer> {
    const plain = body === undefined || body instanceof FormData;
    const response = await fetch(new URL(path.startsWith('/') ? path : `api/v1/${path}`, this.address), {
      method,
      headers: {
        ...(this.token && { token: this.token }),
        ...(!plain && { 'content-type': 'application/json' }),
        ...headers,
      },
      body: plain || typeof body === 'string' ? body : JSON.stringify(body),
    });
    const isJson = response.headers.get('content-type')?.includes('json');
    const text = await response.text();
    return { status: response.status, headers: response.headers, body: isJson && text ? JSON.parse(text) : text };
  }

  get<T = StoredRecord>(path: string): Promise<T> {
    return this.#expect('GET', path);
  }
  list<T = StoredRecord>(path: string): Promise<ListReply<T>> {
    return this.#expect('GET', path);
  }
  post<T = StoredRecord>(path: string, body: object = {}): Promise<T> {
    return this.#expect('POST', path, body);
  }
  put<T = StoredRecord>(path: string, body: object): Promise<T> {
    return this.#expect('PUT', path, body);
  }
  remove(path: string): Promise<StoredRecord> {
    return this.#expect('DELETE', path);
  }

  /** A record and its files, as forms send them: the record stands in the part whose name ends in "Data". */
  form(record: readonly [part: string, value: object], ...files: readonly Part[]): FormData {
    const form = new FormData();
    form.set(record[0], JSON.stringify(record[1]));
    for (const [part, name, data] of files) form.append(part, new Blob([data]), name);
    return form;
  }

  async signIn(account: string, password: string, enterpriseId?: number): Promise<Visitor> {
    const { status, headers, body } = await this.ask('POST', 'users?action=Login', {
      user_account: account,
      password,
      loginEnterpriseId: enterpriseId,
    });
    const token = headers.get('token');
    if (!token) throw new Error(`${account} can't sign in: ${status} ${JSON.stringify(body)}`);
    return new Visitor(this.address, token);
  }

  async #expect<T>(method: string, path: string, body?: object): Promise<T> {
    const answer = await this.ask(method, path, body);
    if (answer.status >= 400)
      throw new Error(`${method} ${path}: ${answer.status} ${(answer.body as ServerError).message}`);
    return answer.body as T;
  }
}
