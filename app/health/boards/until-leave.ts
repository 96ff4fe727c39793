import { DestroyRef, inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';

/** The timers and subscriptions of a page, which provides it. One that is started again replaces itself; all end with the page. */
@Injectable()
export class UntilLeave {
  readonly #ends = new Map<string, () => void>();
  readonly #page = inject(DestroyRef);

  constructor() {
    this.#page.onDestroy(() => [...this.#ends.keys()].forEach((name) => this.end(name)));
  }

  every(name: string, ms: number, run: () => void): void {
    const timer = setInterval(run, ms);
    this.hold(name, () => clearInterval(timer));
  }

  after(name: string, ms: number, run: () => void): void {
    const timer = setTimeout(run, ms);
    this.hold(name, () => clearTimeout(timer));
  }

  listen<T>(name: string, stream: Observable<T>, next: (value: T) => void): void {
    this.end(name);
    const subscription = stream.subscribe(next);
    this.hold(name, () => subscription.unsubscribe());
  }

  on(target: EventTarget, type: string, run: () => void): void {
    target.addEventListener(type, run);
    this.hold(type, () => target.removeEventListener(type, run));
  }

  hold(name: string, end: () => void): void {
    this.end(name);
    // A reply may come after the person has left.
    if (this.#page.destroyed) return end();
    this.#ends.set(name, end);
  }

  end(name: string): void {
    this.#ends.get(name)?.();
    this.#ends.delete(name);
  }
}
