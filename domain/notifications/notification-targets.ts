import type { Notification } from './notification.ts';

type About = Pick<Notification, 'object' | 'route' | 'notification_type'>;

const phoneView = (area: string) => (id: number | string) => `/${area}/${area}/${id}/mobileview`;
const postView = (id: number | string) => `/posts/${id}/view`;

/** By the page's name in capitals. */
const TARGETS = new Map([
  ['SURVEYS', phoneView('surveys')],
  ['POLLS', phoneView('polls')],
  ['GROUP', phoneView('groups')],
  ['GROUPS', phoneView('groups')],
  ['EVENT', phoneView('events')],
  ['EVENTS', phoneView('events')],
  ['PROJECTS', phoneView('donateprojects')],
  ['DONATE_PROJECTS', phoneView('donateprojects')],
  ['POST', postView],
  ['POSTS', postView],
]);

/** The route of what a notification is about. Display names change with the language, so the page's name counts too. */
export function targetOf({ object, route }: About): string | undefined {
  const { page_name, page_display_name = '' } = object.object_type;
  const target = TARGETS.get(page_name.toUpperCase()) ?? TARGETS.get(page_display_name.toUpperCase());
  return route ?? target?.(encodeURIComponent(object.object_id));
}

/** The room of the call that a notification invites to. */
export const callRoomIn = ({ object, notification_type }: About): string | undefined =>
  (notification_type?.lookup_name === 'CALL' && object.object_name.split(':')[1]) || undefined;

/** The object's name without a call's room. */
export const shownNameOf = (about: About): string =>
  callRoomIn(about) ? about.object.object_name.split(':')[0]! : about.object.object_name;
