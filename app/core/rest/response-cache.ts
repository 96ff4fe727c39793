import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';

interface Entry {
  readonly value: unknown;
  readonly group: string;
  readonly until: number;
  /** When its request was sent; 0 for what pages keep here themselves. */
  readonly asked: number;
}

/** "none": a valid entry answers alone. "all": the entry answers first, and the request's reply follows it. */
export type DelayMode = 'none' | 'all';

/** The response cache: entries have a group and a time to live in seconds. */
@Injectable({ providedIn: 'root' })
export class ResponseCache {
  defaultSeconds = 100;
  readonly #entries = new Map<string, Entry>();

  has(key: string): boolean {
    const entry = this.#entries.get(key);
    return entry !== undefined && entry.until > Date.now();
  }

  get<T>(key: string): T | undefined {
    return this.has(key) ? (this.#entries.get(key)!.value as T) : undefined;
  }

  set(key: string, value: unknown, group = '', seconds = this.defaultSeconds, asked = 0): void {
    this.#entries.set(key, { value, group, until: Date.now() + seconds * 1000, asked });
  }

  /** Drops the entry if it was asked for by this moment. */
  expire(key: string, moment: number): void {
    if (this.#entries.has(key) && this.#entries.get(key)!.asked <= moment) this.#entries.delete(key);
  }

  remove(key: string): void {
    this.#entries.delete(key);
  }

  clearGroup(group: string): void {
    for (const [key, entry] of this.#entries) if (entry.group === group) this.#entries.delete(key);
  }

  clearExpired(): void {
    for (const key of this.#entries.keys()) if (!this.has(key)) this.#entries.delete(key);
  }

  clearReplies(): void {
    for (const [key, { asked }] of this.#entries) if (asked) this.#entries.delete(key);
  }

  clearAll(): void {
    this.#entries.clear();
  }

  /** Delivers the entry, the reply of the request, or one after the other, as the mode says. Replies are kept. */
  load<T>(key: string, request: Observable<T>, group: string, seconds: number, mode: DelayMode): Observable<T> {
    return new Observable<T>((subscriber) => {
      const known = this.has(key);
      if (known) subscriber.next(this.get<T>(key)!);
      if (known && mode === 'none') return subscriber.complete();
      const asked = Date.now();
      return request.subscribe({
        next: (value) => {
          this.set(key, value, group, seconds, asked);
          subscriber.next(value);
        },
        error: (error) => subscriber.error(error),
        complete: () => subscriber.complete(),
      });
    });
  }
}
