/*
 * Lists the lazily loaded pages for groups and people. The usual record pages come from
 * `recordRoutes`; the routes written out here each name the right that their guard asks for.
 */
import type { Route, Routes } from '@angular/router';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { pageRoute, recordRoutes } from '../../framework/kinds/record-routes.ts';
import { groups } from './groups.ts';

/**
 * `view('mobileview')` gives `groups/groups/:id/mobileview`; both names load the same component.
 */
const view = (name: string): Route => ({
  path: `groups/groups/:id/${name}`,
  data: { mode: 'view' },
  canActivate: [needsRight('GROUP', 'VIEW')],
  loadComponent: () => import('./group-view.component.ts').then((file) => file.GroupViewComponent),
});

const myList = pageRoute(groups, 'list', '/groups/groups/mylist');
/** For people who want to write to a group: a tap opens its chat. */
const chatList = pageRoute(groups, 'list', '/groups/groups/newchat');

/**
 * The router takes the first match, so a path that `recordRoutes` already holds wins over the same
 * path further down. The two list variants spread the old `data` before adding their flag, which
 * keeps whatever `pageRoute` has put there.
 */
export default [
  ...recordRoutes(groups),
  { ...myList, data: { ...myList.data, myGroupsFlage: true } },
  { ...chatList, data: { ...chatList.data, isForChat: true } },
  view('view'),
  view('mobileview'),
  {
    path: 'groups/groups/:id/invitemembers',
    canActivate: [needsRight('GROUP', 'INVITE_MEMBERS')],
    loadComponent: () => import('./invite-members.component.ts').then((file) => file.GroupsInviteMembersComponent),
  },
  {
    path: 'groups/groups/:id/groupcallinvite',
    canActivate: [needsRight('GROUP', 'CALL')],
    loadComponent: () => import('./group-call-invite.component.ts').then((file) => file.GroupMembersComponent),
  },
  {
    path: 'people/list',
    data: { keep: true },
    canActivate: [needsRight('PEOPLE', 'VIEW')],
    loadComponent: () => import('./people/people-list.component.ts').then((file) => file.PeopleListComponent),
  },
  {
    path: 'people/filter',
    canActivate: [needsRight('PEOPLE', 'VIEW')],
    loadComponent: () =>
      import('./people/people-group-filter.component.ts').then((file) => file.PeopleGroupFilterComponent),
  },
] satisfies Routes;
