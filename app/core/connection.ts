import { Injectable } from '@angular/core';
import { fromEvent, map, merge, type Observable } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class ConnectionService {
  /** Emits false when the window goes offline and true when it is back online. */
  monitor(): Observable<boolean> {
    return merge(
      fromEvent(window, 'offline').pipe(map(() => false)),
      fromEvent(window, 'online').pipe(map(() => true)),
    );
  }
}
