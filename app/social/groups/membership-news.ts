import { inject } from '@angular/core';
import { filter, type Observable } from 'rxjs';
import { menuRoomOf, type MenuSignal } from '../../../domain/notifications/notification.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';

/** Emits when the person is notified of an invitation, a request or its answer. */
export const membershipNews = ({ me }: { readonly me: number }): Observable<unknown> =>
  inject(SocketService)
    .subscribeEvent<MenuSignal>(menuRoomOf(me))
    .pipe(filter(({ msg }) => msg.notification?.object.object_type.page_name === 'GROUP'));
