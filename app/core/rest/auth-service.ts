import {
  HttpClient,
  HttpEventType,
  HttpHeaders,
  type HttpErrorResponse,
  type HttpResponse,
} from '@angular/common/http';
import { inject, Injectable, signal } from '@angular/core';
import {
  catchError,
  filter,
  finalize,
  lastValueFrom,
  map,
  Subject,
  Subscription,
  takeUntil,
  tap,
  throwError,
  type MonoTypeOperatorFunction,
  type Observable,
} from 'rxjs';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import { API_END_POINT, environment } from '../environment.ts';
import { EventBusService } from '../event-bus.ts';
import { stored, storedObject } from '../local-storage.ts';
import { session } from '../session/session.ts';
import { SharedService } from '../shared-service.ts';
import { ApiError, parseApiError, UPLOAD_CANCELLED } from './api-error.ts';
import { NamedRequests } from './named-requests.ts';
import { RateLimiter } from './rate-limiter.ts';
import type { FileOptions, Method, ReadOptions, WriteOptions } from './request-options.ts';
import { ResponseCache } from './response-cache.ts';

/** From the network, and from a proxy that has lost the server. The server's own 504 has a text. */
const UNANSWERED = [0, 502, 504];

/** Replies of one collection share a group: the address after its last "v1/", up to its query. */
export function cacheGroup(url: string): string {
  const version = url.lastIndexOf('v1/');
  return url.slice(version < 0 ? 0 : version + 3).split('?')[0]!;
}

/**
 * The REST layer: `read`, `write` and `file` are the way to the server and to the published files. Their failures are
 * `ApiError`s.
 */
@Injectable({ providedIn: 'root' })
export class AuthService extends NamedRequests {
  readonly #http = inject(HttpClient);
  readonly #cache = inject(ResponseCache);
  readonly #notifier = inject(SharedService);
  readonly apiEndPoint = inject(API_END_POINT);
  readonly CACHETTLSEC = 100;
  /** Only writes are rate-limited: a page that opens sends many reads at once. */
  readonly rateLimiter = new RateLimiter(5, 1000);
  readonly datarefreshrate =
    storedObject<{ datarefreshrate: number }>(storageKeysEnum.CONFIG_JSON)?.datarefreshrate ?? 1;
  /** The clients of the hosted sign-in service. */
  readonly webAuth = { domain: environment.webauth.domain, clientID: environment.webauth.clientID };
  readonly mobileAuth = {
    domain: environment.mobileauth.domain,
    clientID: environment.mobileauth.clientID,
    packageIdentifier: environment.mobileauth.packageIdentifier,
  };
  userToken = session.token ?? '';

  /** Emits when the server rejects the session token. */
  readonly sessionEnded = new Subject<void>();
  /** How much of the upload under way has been sent, from 0 to 1. */
  readonly uploadProgress = signal<number | undefined>(undefined);
  readonly #lastWrites = new Map<string, number>();
  #loaderWatch?: Subscription;
  #shownUpload?: Subject<never>;

  constructor() {
    super();
    this.#cache.defaultSeconds = this.CACHETTLSEC;
    inject(EventBusService).subscribe(eventTopicsEnum.Counts, () => (this.userToken = session.token ?? ''));
  }

  /** When a collection was last written to from here, in milliseconds. */
  lastWrite(collection: string): number {
    // The phone lines of every list are composed from the list views.
    return Math.max(this.#lastWrites.get(collection) ?? 0, this.#lastWrites.get('listviews') ?? 0);
  }

  async read<T>(path: string, options: ReadOptions = {}): Promise<T> {
    const { quiet, as, signedIn = true } = options;
    const url = this.apiEndPoint + path;
    if (quiet || as || !signedIn)
      return lastValueFrom(
        this.#http
          .get<T>(url, { headers: signedIn ? this.#tokenHeader() : undefined, responseType: as as 'json' })
          .pipe(this.#failures(signedIn)),
      );
    if (!this.#cache.has(url)) this.#notifier.emitChangeLoadersV2(true);
    try {
      return await lastValueFrom(this.#cachedRead<T>(url, options));
    } finally {
      this.#notifier.emitChangeLoadersV2(false);
    }
  }

  /** A read that gives the cached reply at once and, when it is to be fresh, the server's after it. */
  readings<T>(path: string, options: ReadOptions = {}): Observable<T> {
    const url = this.apiEndPoint + path;
    if (!this.#cache.has(url)) this.#notifier.emitChangeLoadersV2(true);
    const hide = () => this.#notifier.emitChangeLoadersV2(false);
    this.#loaderWatch?.unsubscribe();
    const watch = (this.#loaderWatch = new Subscription());
    let first = true;
    return this.#cachedRead<T>(url, options).pipe(
      tap({
        next: () => {
          if (first && !watch.closed) hide();
          first = false;
        },
        error: hide,
      }),
    );
  }

  async write<T>(method: Method, path: string, body?: unknown, options: WriteOptions = {}): Promise<T> {
    const { signedIn = true, seen, adds } = options;
    // What is sent without a connection never arrives.
    const mayArrive = adds && navigator.onLine;
    try {
      return await lastValueFrom(this.#write<T>(method, path, body, signedIn, seen));
    } catch (failure) {
      const { status, error } = parseApiError(failure);
      const isUnanswered = mayArrive && UNANSWERED.includes(status) && !error?.text;
      throw isUnanswered ? new ApiError({ status, error: { text: 'REFUSALS.UNANSWERED' } }) : failure;
    }
  }

  file<T>(path: string, { from, as = 'json' }: FileOptions = {}): Promise<T> {
    const bucket = stored(storageKeysEnum.S3BUCKETURL);
    const inBucket = from ? from === 'bucket' : bucket && path.includes('.json');
    const base = inBucket ? (bucket ?? this.apiEndPoint) : (session.filesUrl ?? '');
    return lastValueFrom(this.#http.get<T>(base + path, { responseType: as as 'json' }).pipe(this.#failures()));
  }

  /** Sign-ins need the reply's header, which carries the new token. */
  signIn(action: string, body: unknown, withToken = false): Observable<HttpResponse<LoginReplyBody>> {
    return this.#http
      .post<LoginReplyBody>(`${this.apiEndPoint}api/v1/users?action=${action}`, body, {
        observe: 'response',
        headers: withToken ? this.#tokenHeader() : undefined,
      })
      .pipe(
        // The new session has replaced this one's: what is refused to the old one from now on is no reason to sign in.
        tap(({ headers }) => withToken && (this.userToken = headers.get(storageKeysEnum.TOKEN) ?? this.userToken)),
        this.#failures(withToken),
      );
  }

  clearAllApiCache(): void {
    this.#cache.clearAll();
  }

  /** Has all reads ask the server again. What else is in the cache stays, such as what somebody is writing. */
  outdateReplies(): void {
    this.#cache.clearReplies();
  }

  /** Breaks off the upload whose progress is shown. */
  cancelUpload(): void {
    this.#shownUpload?.error(UPLOAD_CANCELLED);
  }

  #cachedRead<T>(url: string, { fresh, seconds = 0 }: ReadOptions): Observable<T> {
    const request = this.#http.get<T>(url, { headers: this.#tokenHeader() });
    const group = cacheGroup(url);
    // What was read before a write from here may show what is no longer so.
    const written = this.lastWrite(group.split('/')[0]!);
    if (written) this.#cache.expire(url, written);
    return this.#cache
      .load(url, request, group, seconds > 0 ? seconds : this.CACHETTLSEC, fresh ? 'all' : 'none')
      .pipe(this.#failures(true));
  }

  #write<T>(method: Method, path: string, body: unknown, withToken: boolean, seen?: string): Observable<T> {
    const headers = withToken ? this.#tokenHeader() : new HttpHeaders();
    const hasFiles = body instanceof FormData && [...body.values()].some((part) => part instanceof Blob);
    const request = this.#http.request<T>(method, this.apiEndPoint + path, {
      body,
      observe: 'events',
      reportUploadProgress: hasFiles,
      headers: seen ? headers.set('if-match', `"${seen}"`) : headers,
    });
    const cancelled = new Subject<never>();
    const markStale = (names: readonly string[] = []) => {
      for (const name of [cacheGroup(path).split('/')[0]!, ...names]) this.#lastWrites.set(name, Date.now());
    };
    return this.rateLimiter.limit(request).pipe(
      tap({
        next: (event) => {
          if (event.type !== HttpEventType.UploadProgress || !event.total) return;
          this.#shownUpload = cancelled;
          this.uploadProgress.set(event.loaded / event.total);
        },
        // A conflict is often with what others have changed since it was read.
        error: ({ status }: HttpErrorResponse) => status === 409 && markStale(),
      }),
      finalize(() => hasFiles && this.uploadProgress.set(undefined)),
      filter((event) => event.type === HttpEventType.Response),
      map((reply) => {
        // The server names what else the write has changed: a parent's counters, a view.
        markStale(reply.headers.get('stale')?.split(','));
        return reply.body as T;
      }),
      this.#failures(withToken),
      takeUntil(cancelled),
    );
  }

  #tokenHeader(): HttpHeaders {
    const headers = new HttpHeaders();
    return this.userToken ? headers.set(storageKeysEnum.TOKEN, this.userToken) : headers;
  }

  /** The session ends when its token is refused, not one that it had before. */
  #failures<T>(withToken = false): MonoTypeOperatorFunction<T> {
    const token = withToken ? this.userToken : '';
    return catchError((error: HttpErrorResponse) => {
      const refused = error.status === 401 && !(error.error as { code?: string } | null)?.code;
      if (refused && token && token === this.userToken) this.sessionEnded.next();
      return throwError(() => new ApiError(error));
    });
  }
}
