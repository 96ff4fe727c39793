/*
 * Declares the chat's pages: list and room side by side for wide windows, and each on its own for
 * narrow ones. Both layouts take their room routes from one helper and differ in the inWebChat
 * flag. All need the right to view messages; the side-by-side page also sends narrow windows to
 * the matching single page.
 */
import { inject } from '@angular/core';
import { Router, type CanActivateFn, type Routes } from '@angular/router';
import { isWideChat } from '../../core/navigation/chat-opener.ts';
import { needsRight } from '../../framework/kinds/may-open.ts';

const WEB_CHAT = 'messages/messages/list';
const mayChat = needsRight('MESSAGES', 'VIEW');

const rooms = (data: object): Routes =>
  ['group/:groupId', ':friendId'].map((path) => ({
    path,
    data,
    loadComponent: () => import('./chatdetails.component.ts').then((file) => file.ChatdetailsComponent),
  }));

/** Narrow windows show the list or the room alone. */
const needsWidth: CanActivateFn = (_route, { url }) => {
  // The 2 stands for the slashes before and after the path: /messages/messages/list/group/7?x=1
  // leaves group/7, and the bare list leaves an empty string.
  const room = url.split(/[?#]/)[0]!.slice(WEB_CHAT.length + 2);
  // A UrlTree makes the router redirect instead of just refusing, so a link to a room still ends
  // in that room.
  return isWideChat() || inject(Router).parseUrl(room ? `/messages/chatdetails/${room}` : '/messages/chatsummary');
};

export default [
  {
    path: WEB_CHAT,
    canActivate: [mayChat, needsWidth],
    loadComponent: () => import('./chat.component.ts').then((file) => file.ChatComponent),
    children: rooms({ inWebChat: true }),
  },
  {
    path: 'messages/chatsummary',
    canActivate: [mayChat],
    loadComponent: () => import('./chatsummary.component.ts').then((file) => file.ChatsummaryComponent),
  },
  { path: 'messages/chatdetails', canActivate: [mayChat], children: rooms({ inWebChat: false }) },
] satisfies Routes;
