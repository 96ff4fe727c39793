import { defer, type Observable } from 'rxjs';
import type { FileOptions, Method, ReadOptions, WriteOptions } from './request-options.ts';

/**
 * The REST layer's operations under the names by which code outside this repository calls them. Some are synonyms or
 * ignore a parameter; they stay as they are. Code in here calls `read`, `write` and `file`, except for the services
 * that hand a stream on.
 */
export abstract class NamedRequests {
  abstract readings<T>(path: string, options?: ReadOptions): Observable<T>;
  abstract read<T>(path: string, options?: ReadOptions): Promise<T>;
  abstract write<T>(method: Method, path: string, body?: unknown, options?: WriteOptions): Promise<T>;
  abstract file<T>(path: string, options?: FileOptions): Promise<T>;

  getApiCall<T>(path: string, fresh = false, _ignored?: unknown, seconds?: number): Observable<T> {
    return this.readings(path, { fresh, seconds });
  }
  getApiCallFromCache<T>(path: string, fresh = false, _ignored?: unknown, seconds?: number): Observable<T> {
    return this.readings(path, { fresh, seconds });
  }
  getApiCallAsync<T>(path: string, fresh = false, _ignored?: unknown, seconds?: number): Promise<T> {
    return this.read(path, { fresh, seconds });
  }
  getApiCallFromCacheAsync<T>(path: string, fresh = false, _ignored?: unknown, seconds?: number): Promise<T> {
    return this.read(path, { fresh, seconds });
  }
  getApiCallWithOutToken<T>(path: string): Observable<T> {
    return defer(() => this.read<T>(path, { signedIn: false }));
  }
  getStaticApiCall<T>(path: string): Observable<T> {
    return defer(() => this.read<T>(path, { quiet: true }));
  }

  postApiCall<T>(path: string, body: unknown): Observable<T> {
    return defer(() => this.write<T>('POST', path, body));
  }
  putApiCall<T>(path: string, body: unknown): Observable<T> {
    return defer(() => this.write<T>('PUT', path, body));
  }
  patchApiCall<T>(path: string, body: unknown): Observable<T> {
    return defer(() => this.write<T>('PATCH', path, body));
  }
  deleteApiCall<T>(path: string): Observable<T> {
    return defer(() => this.write<T>('DELETE', path));
  }
  patchApiCallWithoutToken<T>(path: string, body: unknown): Observable<T> {
    return defer(() => this.write<T>('PATCH', path, body, { signedIn: false }));
  }

  getReport(fileName: string): Observable<Blob> {
    const path = fileName.startsWith('static/') ? fileName : `static/${fileName}`;
    return defer(() => this.read<Blob>(path, { as: 'blob' }));
  }
  getStaticJSONFile<T>(path: string): Observable<T> {
    return defer(() => this.file<T>(path, { from: 'bucket' }));
  }
  getS3ApiCall<T>(path: string): Observable<T> {
    return defer(() => this.file<T>(path, { from: 'media' }));
  }
  getJSONFromS3Bucket<T>(path: string): Observable<T> {
    return defer(() => this.file<T>(path, { from: 'bucket' }));
  }
  getS3ApiCallAsync<T>(path: string): Promise<T> {
    return this.file(path);
  }
  getSyncApiCall<T>(path: string, kind?: 'image' | 'image/svg+xml' | 'html' | ''): Observable<T> {
    return defer(() => this.file<T>(path, { as: kind === 'image' ? 'blob' : kind ? 'text' : 'json' }));
  }
}
