import { text } from '../../domain/records/fields.ts';
import { eventRegistration, type EventRegistration } from '../../domain/events/event-registration.ts';
import { EVENT_REFUSALS, isFree, profileIdOf } from '../../domain/events/event-rules.ts';
import { event } from '../../domain/events/event.ts';
import { feeFor, isPaidOnline } from '../../domain/events/member-rules.ts';
import { statusNamed } from '../../domain/social/groups/membership-statuses.ts';
import { given, notAllowed, notFound, ruleBroken } from '../engine/http/refusal.ts';
import { checkRules } from '../engine/records/action-rules.ts';
import { collection, action } from '../engine/records/collection.ts';
import { present } from '../engine/records/present-records.ts';
import { takeTransition } from '../engine/records/transitions.ts';
import type { Work } from '../engine/work.ts';
import { nearestRegistration } from '../facilities/index.ts';
import { checkCoordinators } from './event-checks.ts';
import { answeringIds, memberIdOf, tell, tellCoordinators } from './event-notices.ts';
import { presentRegistrations } from './event-replies.ts';
import { FEE, payFee } from './fee-payments.ts';
import { holdOwnRegistration, withStatus } from './own-registrations.ts';
import { afterMove } from './registration-effects.ts';
import { EVENT, holdEvent, INVITATION, invite, requestSeat } from './seats.ts';
import { visibleRegistrations } from './visible-events.ts';

const served = (work: Work) => work.server.collection(eventRegistration.path)!;

async function changeCoordinator(work: Work, member: EventRegistration, isCoordinator: string): Promise<void> {
  const held = await holdEvent(work, member.event.event_id);
  await checkRules(eventRegistration, [isCoordinator === 'YES' ? 'APPOINT' : 'DISMISS'], member, work);
  const others = (held.coordinators ?? []).filter((one) => profileIdOf(one) !== memberIdOf(member));
  const coordinators = isCoordinator === 'YES' ? [...others, member.user_profile] : others;
  if (isCoordinator === 'YES') await checkCoordinators(work, { ...held, coordinators });
  await tellCoordinators(work, await work.records.update(event, held._id, { coordinators }), held);
}

export default collection(eventRegistration, {
  access: { write: 'nobody' },
  unsearchable: ['payment'],
  follows: [event],
  sort: 'user_profile.f_name$1',
  filters: {
    'registration_status.lookup_name': ({ value: word }) => ({
      path: 'registration_status_field',
      is: statusNamed(word),
    }),
    // An event's own list shows blocked members among the active ones, where they are unblocked.
    statusfield: ({ value: name, request: { query } }) =>
      name === 'is_active' && query['event.event_id']
        ? withStatus('is_active', 'is_blocked')
        : { path: 'registration_status_field', is: statusNamed(name) },
  },
  visible: ({ work }) => visibleRegistrations(work),
  present: presentRegistrations,
  onTransition: {
    async ACCEPT_REQUEST({ draft: changes, work: { now, records }, before: member }) {
      const { payment } = member;
      // An unfinished online payment gets here once the fee has been dropped, and was never made.
      if (payment?.status !== 'PENDING' || isPaidOnline(member)) return;
      const fee = feeFor((await records.get(event, member.event.event_id))!, member);
      changes.payment = { ...payment, ...fee, status: 'PAID', paid_at: now.toISOString() };
    },
    REJECT_REQUEST: ({ draft: changes }) => void (changes.rejected_from = 'is_requested'),
    REJECT_INVITE: ({ draft: changes }) => void (changes.rejected_from = 'is_invited'),
  },
  afterWrite: ({ record, work, before }) => afterMove(record, work, before),
  reads: {
    // The id is a person's: their registration for the event that is nearest in time.
    nearest: {
      openTo: 'external',
      foreignId: true,
      async run({ work, id }) {
        if (id !== work.caller.profileId) throw notAllowed();
        const found = await nearestRegistration(work, id);
        return found ? (await present(served(work), [found.registration], work, found.held.enterprise))[0] : {};
      },
    },
  },
  actions: {
    request: action({
      openTo: 'external',
      takes: EVENT,
      async run({ work, values }) {
        const held = await holdEvent(work, values.event!.event_id!);
        if (!isFree(held)) throw ruleBroken(EVENT_REFUSALS.FEE_UNPAID, 'The event has a fee');
        const made = await requestSeat(work, held);
        await tell(work, held, 'requested', await answeringIds(work, held));
        return (await present(served(work), [made], work, held.enterprise))[0];
      },
    }),
    pay: action({
      openTo: 'external',
      flag: 'Transaction',
      takes: FEE,
      run: ({ work, values }) => payFee(work, values),
    }),
    invite: action({ openTo: 'external', takes: INVITATION, run: ({ work, values }) => invite(work, values) }),
    /** Cancels the caller's request; the id is the event's. */
    withdraw: {
      openTo: 'external',
      foreignId: true,
      async run({ work, id }) {
        const own = await holdOwnRegistration(work, id ?? 0);
        if (!own) throw notFound();
        return takeTransition(served(work), own._id, ['CANCEL_REQUEST'], {}, work);
      },
    },
    coordinator: action({
      openTo: 'external',
      takes: { isCoordinator: text({ required: true, options: { YES: 'YES', NO: 'NO' } }) },
      async run({ work, record, values }) {
        const member = given(record);
        await changeCoordinator(work, member, values.isCoordinator!);
        return member;
      },
    }),
  },
});
