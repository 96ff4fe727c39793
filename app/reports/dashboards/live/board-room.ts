import { Observable } from 'rxjs';
import { boardEvents } from '../../../../domain/health/boards/board-messages.ts';
import type { SocketService } from '../../../core/sockets/socket-service.ts';

/** The messages for a board's room. A subscriber joins it, again after each reconnection, and leaves it on unsubscribing. */
export const boardRoom = <T>(sockets: SocketService, room: string): Observable<T> =>
  new Observable((listener) => {
    const join = () => sockets.emitEvent(boardEvents.JOIN, room);
    const listening = sockets.subscribeEvent<T>(room).subscribe(listener);
    listening.add(sockets.connected.subscribe(join));
    listening.add(() => sockets.emitEvent(boardEvents.LEAVE, room));
    join();
    return listening;
  });
