import { inject, Injectable, signal } from '@angular/core';
import type { PageKind } from '../../domain/constants/pages.ts';
import { SocketService } from './sockets/socket-service.ts';

type Person = { user_profile_id: number };
type Group = { group_id: number };

/** The unread counts that menus show as badges. */
@Injectable({ providedIn: 'root' })
export class MenuCounts {
  readonly #sockets = inject(SocketService);
  readonly #unread = signal<Readonly<Record<string, number>>>({});

  setUnread(page: PageKind, count: number): void {
    this.#unread.update((counts) => ({ ...counts, [page]: count }));
  }
  unreadOn(page: string): number {
    return this.#unread()[page] ?? 0;
  }

  /** Tells other people's menus that their counts have changed, after invitations. */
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
      for (const id of ids)
        this.#sockets.emitEvent('menu$notification', { msg: { notifyroom: `${id}-menunotification` } });
    } catch {
      // If the event can't be sent, the count updates with the next poll.
    }
  }
}
