import { inject, Injectable, Pipe, signal, type PipeTransform } from '@angular/core';
import { timeAgo } from '../../../domain/dates/time-since.ts';

@Injectable({ providedIn: 'root' })
class Minutes {
  readonly passed = signal(0);

  constructor() {
    setInterval(() => this.passed.update((count) => count + 1), 60_000);
  }
}

/** "3 hours ago". It follows the clock while the page stays open. */
@Pipe({ name: 'timeAgo', pure: false })
export class TimeAgoPipe implements PipeTransform {
  readonly #minutes = inject(Minutes);
  #last?: { key: string; text: string };

  transform(date: string): string {
    const key = `${date} ${this.#minutes.passed()}`;
    if (this.#last?.key !== key)
      this.#last = { key, text: timeAgo(date, new Date(), document.documentElement.lang || 'en') };
    return this.#last.text;
  }
}
