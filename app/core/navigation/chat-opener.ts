import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';

/** Conversations and the open one stand side by side in windows above this width. */
const SIDE_BY_SIDE = '(min-width: 993px)';

export const isWideChat = () => matchMedia(SIDE_BY_SIDE).matches;

/** Opens a chat room from any page: beside the conversations on wide windows, else as a page of its own. */
@Injectable({ providedIn: 'root' })
export class ChatOpener {
  readonly #router = inject(Router);

  withPerson(profileId: number | string): Promise<boolean> {
    return this.#router.navigateByUrl(this.addressOf(profileId));
  }
  withGroup(groupId: number | string): Promise<boolean> {
    return this.#router.navigateByUrl(this.addressOf(`group/${groupId}`));
  }

  addressOf(room: number | string): string {
    return `/messages/${isWideChat() ? 'messages/list' : 'chatdetails'}/${room}`;
  }
}
