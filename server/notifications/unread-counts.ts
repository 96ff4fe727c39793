import { inboxOf, notification } from '../../domain/notifications/notification.ts';
import { route } from '../engine/http/route.ts';

/** Looks like a published file, but holds only the caller's own count. */
export default route('GET', 'assets/enterprises/:id/notifications/UnreadCounts.json', {
  async handle({ caller, records }, { params }) {
    const { total } = await records.count(notification, {
      all: [
        inboxOf(caller.profileId),
        { path: 'enterprise.enterprise_id', is: Number(params['id']) || 0 },
        { path: 'read_status.lookup_name', is: 'UNREAD' },
      ],
    });
    return total ? { [caller.profileId]: total } : {};
  },
});
