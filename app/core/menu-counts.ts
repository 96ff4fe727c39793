import { inject, Injectable } from '@angular/core';
import { SocketService } from './sockets/socket-service.ts';

type Person = { user_profile_id: number };
type Group = { group_id: number };

/** Tells other people's menus that their counts have changed, after invitations. */
@Injectable({ providedIn: 'root' })
export class MenuCounts {
  readonly #sockets = inject(SocketService);

  MenuCountSocketEvent(list: readonly Person[], kind: 'users'): void;
  MenuCountSocketEvent(list: readonly Group[] | { group: Group }, kind: 'groups', isGroupList?: boolean): void;
  MenuCountSocketEvent(list: unknown, kind: 'users' | 'groups', isGroupList = false): void {
    try {
      const ids =
        kind === 'users'
          ? (list as Person[]).map((person) => person.user_profile_id)
          : isGroupList
            ? (list as Group[]).map((group) => group.group_id)
            : [(list as { group: Group }).group.group_id];
      for (const id of ids) this.#sockets.emitEvent('menu$notification', { msg: { notifyroom: `${id}-menunotification` } });
    } catch {
      // A count that is not announced shows with the next page.
    }
  }
}
