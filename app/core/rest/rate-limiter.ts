import { defer, delay, of, switchMap, type Observable } from 'rxjs';

/** Lets a number of requests start within a span of time; later ones wait for their turn. */
export class RateLimiter {
  readonly #starts: number[] = [];
  readonly #most: number;
  readonly #span: number;

  constructor(most: number, spanInMs: number) {
    this.#most = most;
    this.#span = spanInMs;
  }

  limit<T>(request: Observable<T>): Observable<T> {
    return defer(() => {
      const now = Date.now();
      const earlier = this.#starts.at(-this.#most);
      const start = Math.max(now, earlier === undefined ? now : earlier + this.#span);
      this.#starts.push(start);
      if (this.#starts.length > this.#most) this.#starts.shift();
      return start === now
        ? request
        : of(undefined).pipe(
            delay(start - now),
            switchMap(() => request),
          );
    });
  }
}
