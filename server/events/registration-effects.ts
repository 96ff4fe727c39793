import type { EventRegistration } from '../../domain/events/event-registration.ts';
import { coordinatesEvent } from '../../domain/events/event-rules.ts';
import { event } from '../../domain/events/event.ts';
import type { Work } from '../engine/work.ts';
import { signal, withdraw } from '../notifications/index.ts';
import { followInGroup } from './event-groups.ts';
import { managerIdsOf } from './event-managers.ts';
import { closeRequest, dismiss, memberIdOf, outdate, tell } from './event-notices.ts';

/** What the person is told of a move; nobody is told of their own. */
const NOTICES = {
  is_active: 'accepted',
  is_invited: 'invited',
  is_rejected: 'rejected',
  is_canceled: 'removed',
  is_blocked: 'removed',
} as const;

export async function afterMove(stored: EventRegistration, work: Work, before?: EventRegistration): Promise<void> {
  const [status, id] = [stored.registration_status_field, memberIdOf(stored)];
  const parent = (await work.records.get(event, stored.event.event_id))!;
  const hasLeft = before?.registration_status_field === 'is_active';
  if (hasLeft || status === 'is_active') await followInGroup(work, parent, stored, before);
  if (hasLeft && coordinatesEvent(parent, id)) await dismiss(work, parent, id);
  if (status === 'is_blocked') await withdraw(work, { page: 'EVENTS', id: parent._id, to: [id] });
  else if (before) await outdate(work, parent._id, 'seat', [id]);
  if (before?.registration_status_field === 'is_requested') await closeRequest(work, parent._id, id);
  if (status === 'is_canceled' && before?.registration_status_field === 'is_invited')
    await tell(work, parent, 'uninvited', [id]);
  else if (status in NOTICES) await tell(work, parent, NOTICES[status as keyof typeof NOTICES], [id]);
  // Nobody is told of people's own moves, but the managers' open pages show them.
  if (before) for (const one of managerIdsOf(parent)) if (one !== work.caller.profileId) signal(work, one);
}
