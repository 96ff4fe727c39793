import { keepPushToken, subscriptionsOf } from '../../admin/users/push-tokens.ts';
import { badRequest, notAllowed } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { isGuest } from '../../engine/session/caller.ts';
import { deliveries } from '../../notifications/index.ts';
import { latestCall } from '../calls/call-log.ts';
import { sendPush, vapidKeys } from './web-push.ts';

/** An invitation that arrives later than this is of no use. */
const KEPT_SECONDS = 300;

deliveries.add(async (work, { type, profileIds, text, route: address }) => {
  const room = type === 'CALL' ? /^\/call\/(.+)$/.exec(address)?.[1] : undefined;
  const call = room ? await latestCall(work, decodeURIComponent(room)) : undefined;
  if (!call?.group || call.status !== 'ACTIVE') return;
  const { server } = work;
  const data = { groupId: call.group.group_id, roomnumber: call.room, message: text };
  const subscriptions = await subscriptionsOf(work, profileIds);
  // Not awaited: a slow push service must not hold up the call.
  work.afterCommit(() => {
    for (const to of subscriptions)
      sendPush(server, to, { data }, KEPT_SECONDS).catch((error: unknown) => server.log('push', error));
  });
});

export default [
  route('GET', 'api/v1/pushkey', { handle: async ({ server }) => ({ publicKey: vapidKeys(server).publicKey }) }),
  route('POST', 'api/v1/pushtoken', {
    async handle(work, { body }) {
      if (isGuest(work.caller)) throw notAllowed();
      if (!(await keepPushToken(work, work.caller.sessionId, body['browsertoken'])))
        throw badRequest('Not a push token');
    },
  }),
];
