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
import { SharedService } from '../shared-service.ts';
import { ApiError, UPLOAD_CANCELLED } from './api-error.ts';
import { RateLimiter } from './rate-limiter.ts';
import { ResponseCache } from './response-cache.ts';

type FileKind = 'image' | 'image/svg+xml' | 'html' | '' | undefined;

/** Replies of one collection share a group: the address after its last "v1/", up to its query. */
export function cacheGroup(url: string): string {
  const version = url.lastIndexOf('v1/');
  return url.slice(version < 0 ? 0 : version + 3).split('?')[0]!;
}

/** The REST layer: all requests for the server and the published files go through here. */
@Injectable({ providedIn: 'root' })
export class AuthService {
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
  userToken = stored(storageKeysEnum.TOKEN) ?? '';

  /** Emits when the server rejects the session token. */
  readonly sessionEnded = new Subject<void>();
  /** How much of the upload under way has been sent, from 0 to 1. */
  readonly uploadProgress = signal<number | undefined>(undefined);
  readonly #lastWrites = new Map<string, number>();
  #loaderWatch?: Subscription;
  #shownUpload?: Subject<never>;

  constructor() {
    this.#cache.defaultSeconds = this.CACHETTLSEC;
    inject(EventBusService).subscribe(
      eventTopicsEnum.Counts,
      () => (this.userToken = stored(storageKeysEnum.TOKEN) ?? ''),
    );
  }

  /** When a collection was last written to from here, in milliseconds. */
  lastWrite(collection: string): number {
    // The phone lines of every list are composed from the list views.
    return Math.max(this.#lastWrites.get(collection) ?? 0, this.#lastWrites.get('listviews') ?? 0);
  }

  getApiCall<T>(path: string, force = false, _ignored?: unknown, seconds?: number): Observable<T> {
    return this.getApiCallFromCache(path, force, _ignored, seconds);
  }
  getApiCallAsync<T>(path: string, force = false, _ignored?: unknown, seconds?: number): Promise<T> {
    return this.getApiCallFromCacheAsync(path, force, _ignored, seconds);
  }

  getApiCallFromCache<T>(path: string, force = false, _ignored?: unknown, seconds?: number): Observable<T> {
    const url = this.apiEndPoint + path;
    if (!this.#cache.has(url)) this.#notifier.emitChangeLoadersV2(true);
    const hide = () => this.#notifier.emitChangeLoadersV2(false);
    this.#loaderWatch?.unsubscribe();
    const watch = (this.#loaderWatch = new Subscription());
    let first = true;
    return this.#cachedRead<T>(url, force, seconds).pipe(
      tap({
        next: () => {
          if (first && !watch.closed) hide();
          first = false;
        },
        error: hide,
      }),
    );
  }
  async getApiCallFromCacheAsync<T>(path: string, force = false, _ignored?: unknown, seconds?: number): Promise<T> {
    const url = this.apiEndPoint + path;
    if (!this.#cache.has(url)) this.#notifier.emitChangeLoadersV2(true);
    try {
      return await lastValueFrom(this.#cachedRead<T>(url, force, seconds));
    } finally {
      this.#notifier.emitChangeLoadersV2(false);
    }
  }

  getApiCallWithOutToken<T>(path: string): Observable<T> {
    return this.#http.get<T>(this.apiEndPoint + path).pipe(this.#failures());
  }

  postApiCall<T>(path: string, body: unknown): Observable<T> {
    return this.#write('POST', path, body);
  }
  putApiCall<T>(path: string, body: unknown): Observable<T> {
    return this.#write('PUT', path, body);
  }
  patchApiCall<T>(path: string, body: unknown): Observable<T> {
    return this.#write('PATCH', path, body);
  }
  deleteApiCall<T>(path: string): Observable<T> {
    return this.#write('DELETE', path);
  }
  patchApiCallWithoutToken<T>(path: string, body: unknown): Observable<T> {
    return this.#write('PATCH', path, body, false);
  }
  /** Sign-ins and registrations, which have no token yet. */
  postApiCallWithoutToken<T>(path: string, body: unknown): Observable<T> {
    return this.#write('POST', path, body, false);
  }

  /** Sign-ins need the reply's header, which carries the new token. */
  signIn(action: string, body: unknown, withToken = false): Observable<HttpResponse<LoginReplyBody>> {
    return this.#http
      .post<LoginReplyBody>(`${this.apiEndPoint}api/v1/users?action=${action}`, body, {
        observe: 'response',
        headers: withToken ? this.#tokenHeader() : undefined,
      })
      .pipe(this.#failures(withToken));
  }

  clearAllApiCache(): void {
    this.#cache.clearAll();
  }

  getReport(fileName: string): Observable<Blob> {
    return this.download(fileName.startsWith('static/') ? fileName : `static/${fileName}`);
  }
  download(path: string): Observable<Blob> {
    return this.#http
      .get(this.apiEndPoint + path, { headers: this.#tokenHeader(), responseType: 'blob' })
      .pipe(this.#failures(true));
  }
  getStaticJSONFile<T>(path: string): Observable<T> {
    return this.#file<T>((stored(storageKeysEnum.S3BUCKETURL) ?? this.apiEndPoint) + path);
  }
  getStaticApiCall<T>(path: string): Observable<T> {
    return this.#http.get<T>(this.apiEndPoint + path, { headers: this.#tokenHeader() }).pipe(this.#failures(true));
  }
  getS3ApiCall<T>(path: string): Observable<T> {
    return this.#file<T>((stored(storageKeysEnum.S3_URL) ?? '') + path);
  }
  getJSONFromS3Bucket<T>(path: string): Observable<T> {
    return this.#file<T>((stored(storageKeysEnum.S3BUCKETURL) ?? '') + path);
  }
  getS3ApiCallAsync<T>(path: string): Promise<T> {
    const inBucket = path.includes('.json') && stored(storageKeysEnum.S3BUCKETURL);
    return lastValueFrom(inBucket ? this.getJSONFromS3Bucket<T>(path) : this.getS3ApiCall<T>(path));
  }
  getSyncApiCall<T>(path: string, kind?: FileKind): Observable<T> {
    const bucket = path.includes('.json') ? stored(storageKeysEnum.S3BUCKETURL) : undefined;
    const url = (bucket ?? stored(storageKeysEnum.S3_URL) ?? '') + path;
    const responseType = kind === 'image' ? 'blob' : kind ? 'text' : 'json';
    return this.#file<T>(url, responseType);
  }

  /** Breaks off the upload whose progress is shown. */
  cancelUpload(): void {
    this.#shownUpload?.error(UPLOAD_CANCELLED);
  }

  #cachedRead<T>(url: string, force: boolean, seconds = 0): Observable<T> {
    const request = this.#http.get<T>(url, { headers: this.#tokenHeader() });
    return this.#cache
      .load(url, request, cacheGroup(url), seconds > 0 ? seconds : this.CACHETTLSEC, force ? 'all' : 'none')
      .pipe(this.#failures(true));
  }

  #write<T>(method: string, path: string, body?: unknown, withToken = true): Observable<T> {
    const hasFiles = body instanceof FormData && [...body.values()].some((part) => part instanceof Blob);
    const request = this.#http.request<T>(method, this.apiEndPoint + path, {
      body,
      observe: 'events',
      reportUploadProgress: hasFiles,
      headers: withToken ? this.#tokenHeader() : undefined,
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

  #file<T>(url: string, responseType: 'json' | 'text' | 'blob' = 'json'): Observable<T> {
    return (this.#http.get(url, { responseType: responseType as 'json' }) as Observable<T>).pipe(this.#failures());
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
