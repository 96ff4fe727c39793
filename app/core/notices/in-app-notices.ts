import { Injectable } from '@angular/core';
import { Subject, type Observable } from 'rxjs';

/** Notices that the shell shows as they arrive. */
@Injectable({ providedIn: 'root' })
export class InAppNotices {
  readonly #notices = new Subject<unknown>();

  getObservable(): Observable<unknown> {
    return this.#notices.asObservable();
  }
  announce(notice: unknown): void {
    this.#notices.next(notice);
  }
}
