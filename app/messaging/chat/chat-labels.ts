import { inject } from '@angular/core';
import type { MessageKind } from '../../../domain/messaging/chat/chat-message.ts';
import { friendOf, type Conversation } from '../../../domain/messaging/chat/conversation.ts';
import { fullName, pictureOf } from '../../../domain/records/person.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Refusals } from '../../core/rest/refusals.ts';

export const KIND_MARKS: Readonly<Partial<Record<MessageKind | 'DELETED', { icon: string; text: string }>>> = {
  IMAGE: { icon: 'image', text: 'COMMON_BUTTONS.BUTTON_IMAGE' },
  VIDEO: { icon: 'video', text: 'COMMON_BUTTONS.BUTTON_VIDEO' },
  AUDIO: { icon: 'microphone', text: 'COMMON_BUTTONS.BUTTON_AUDIO' },
  OTHER: { icon: 'file-lines', text: 'COMMON_BUTTONS.BUTTON_FILE' },
  DELETED: { icon: 'ban', text: 'CHAT.DELETED' },
};

/** The other side of a conversation; a person who has been removed has no name. */
export function faceOf(one: Conversation) {
  if (one.group) {
    const { group_id, group_name, imageDisplay } = one.group;
    return { id: group_id, name: group_name, listed: group_name, picture: imageDisplay };
  }
  const friend = friendOf(one)!;
  const listed = [friend.l_name, friend.f_name].filter(Boolean).join(', ');
  const nick = friend.nick_name ? ` (${friend.nick_name})` : '';
  return { id: friend._id, name: fullName(friend), listed: listed + nick, picture: pictureOf(friend) };
}

/** Says why a request failed. */
export function failureTexts(): (failure: unknown) => string {
  const refusals = inject(Refusals);
  // A conversation doesn't exist for those who take no part in it, such as former members of a group.
  return (failure) => (parseApiError(failure).status === 404 ? 'CHAT.CLOSED' : refusals.reason(failure));
}

export const byTranslatedText = <T extends { text: string }>(
  entries: readonly T[],
  translate: (key: string) => string,
) => entries.toSorted((a, b) => translate(a.text).localeCompare(translate(b.text)));
