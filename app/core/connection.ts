import { Injectable } from '@angular/core';
import { fromEvent, map, merge, type Observable } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class ConnectionService {
  /** Each change of the connection from now on: false when the window goes offline, true when it is back. */
  monitor(): Observable<boolean> {
    return merge(fromEvent(window, 'offline').pipe(map(() => false)), fromEvent(window, 'online').pipe(map(() => true)));
  }
}
