import { inject } from '@angular/core';
import { profilePageOf } from '../../../domain/admin/users/managing-people.ts';
import {
  eventRegistration,
  type EventMemberStatus,
  type EventRegistration,
} from '../../../domain/events/event-registration.ts';
import { coordinatesEvent, isOpenEvent, ownsEvent, profileIdOf } from '../../../domain/events/event-rules.ts';
import { event, type Event } from '../../../domain/events/event.ts';
import { mayPay, owesFee, seesAllMembers } from '../../../domain/events/member-rules.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { RecordAction, RecordActionTable } from '../../framework/actions/record-action.ts';
import { actions, figure, fixed, text } from '../../framework/columns/column.ts';
import { kind, type Kind, type PageContext } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import type { ListContext, ListTab } from '../../framework/lists/list-declaration.ts';
import { ListState } from '../../framework/lists/list-state.ts';
import { leaveQuestion } from '../event-actions.ts';
import { addressesOf, EventPlaces } from '../event-places.ts';
import { cardOf, EventTexts, fullName, pictureOf } from '../event-texts.ts';
import { NotificationService } from '../../notifications/index.ts';
import { EventsService } from '../events-service.ts';
import { EventDialogs } from './event-dialogs.ts';

type Context = PageContext<EventRegistration>;
type Action = RecordAction<EventRegistration>;

const TABS = [
  ['is_active', 'ACTIVE', 'count_active_registrations'],
  ['is_requested', 'REQUESTED', 'count_requested_registrations'],
  ['is_invited', 'INVITED', 'count_invited_registrations'],
  ['is_rejected', 'REJECTED', 'count_rejected_registrations'],
  ['is_canceled', 'CANCELED', 'count_cancelled_registrations'],
] as const;
export const tabOf = (status: EventMemberStatus) =>
  Math.max(
    0,
    TABS.findIndex(([name]) => name === status),
  );

const eventOf = ({ parent }: Pick<Context, 'parent'>) => parent as Event;
const memberId = ({ user_profile }: EventRegistration) => profileIdOf(user_profile)!;

const CONFIRM = 'COMMON_CONFIRM_MESSAGES.CONFIRM_';
const TOAST = 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_';

const move = (action: string, confirm: string, toast: string, more: Action = {}): Action => ({
  action,
  confirm: CONFIRM + confirm,
  toast: TOAST + toast,
  ...more,
});
const looks = (label: string, icon: string) => ({ label: `COMMON_BUTTONS.BUTTON_${label}`, icon });

const coordinating = (isCoordinator: 'YES' | 'NO', name: string, icon: string, toast: string): Action =>
  move('coordinator', name, toast, { ...looks(name, icon), right: true, send: () => ({ isCoordinator }) });

/** The phone's page goes on to the tab where the member is now. */
const answer = (action: 'ACCEPT_REQUEST' | 'REJECT_REQUEST', to: EventMemberStatus, toast: string): Action =>
  move(action, action, toast, {
    guest: 'sign-in',
    confirm: (member, context) =>
      to === 'is_rejected'
        ? CONFIRM + action
        : member.payment && owesFee(eventOf(context), member)
          ? 'EVENTS.CONFIRM_FEE_RECEIVED'
          : 'EVENTS.CONFIRM_ACCEPT_REQUEST',
    async send(member, { route }) {
      const list = inject(ListState);
      await inject(EventsService).updatememberstatus(member, to);
      if (route.snapshot.data['isPhonePage']) await list.openTab(tabOf(to));
    },
  });
const memberActions: RecordActionTable<EventRegistration> = {
  PROFILE: {
    only: 'tap',
    right: true,
    when: (member, context) => !!profilePageOf(cardOf(member.user_profile), context),
    go: (member, context) => profilePageOf(cardOf(member.user_profile), context)!,
  },
  ACCEPT_REQUEST: answer('ACCEPT_REQUEST', 'is_active', 'ACCEPT'),
  REJECT_REQUEST: answer('REJECT_REQUEST', 'is_rejected', 'REJECT'),
  CANCEL_REQUEST: move('CANCEL_REQUEST', 'CANCEL_REQUEST', 'CANCEL', {
    guest: 'sign-in',
    send: (member) => inject(EventsService).cancelEventRequest(member.event.event_id),
  }),
  ACCEPT_INVITE: {
    action: 'ACCEPT_INVITE',
    when: (member, context) => !owesFee(eventOf(context), member),
    toast: `${TOAST}ACCEPT`,
  },
  PAY: {
    label: 'EVENTS.ACCEPT_AND_PAY',
    icon: 'credit-card',
    right: true,
    when: (member, context) =>
      memberId(member) === context.me &&
      member.registration_status_field === 'is_invited' &&
      mayPay(eventOf(context), member, context.now),
    run: (_member, context) => inject(EventDialogs).pay(eventOf(context)),
    after: 'reload',
  },
  REJECT_INVITE: move('REJECT_INVITE', 'REJECT_INVITE', 'REJECT'),
  CANCEL_INVITE: move('CANCEL_INVITE', 'CANCEL_INVITE', 'CANCEL'),
  RESEND_INVITE: move('RESEND_INVITE', 'RESEND_INVITE', 'SUBMIT'),
  UNDO: move('UNDO', 'UNDO_STATUS', 'SUBMIT'),
  APPOINT: coordinating('YES', 'MAKE_COORDINATOR', 'user-shield', 'COORDINATOR'),
  DISMISS: coordinating('NO', 'REMOVE_COORDINATOR', 'user-slash', 'REMOVE'),
  BLOCK_MEMBER: move('BLOCK', 'BLOCK_MEMBER', 'BLOCK', looks('BLOCK', 'user-lock')),
  UNBLOCK_MEMBER: move('UNBLOCK', '', 'UNBLOCK', {
    ...looks('UNBLOCK', 'unlock'),
    confirm: 'COMMON_TOAST_MESSAGES.TOAST_CONFIRM_TO_UNBLOCK_MEMBER',
  }),
  CANCEL_PARTICIPATION: move('CANCEL_PARTICIPATION', '', 'CANCEL', {
    confirm: leaveQuestion,
  }),
  LOCATE: {
    only: 'sheet',
    when: ({ user_profile }, context) =>
      addressesOf(user_profile).length > 0 && isOpenEvent(eventOf(context), context.now),
    run: ({ user_profile }) => inject(EventPlaces).locateUser(user_profile),
  },
};

function roleOf(member: EventRegistration, context: Context): string {
  const key =
    (member.registration_status_field === 'is_blocked' && 'COMMON_BLOCK_TITLES.BLOCKED') ||
    (ownsEvent(eventOf(context), memberId(member)) && 'EVENTS.EVENT_OWNER') ||
    (coordinatesEvent(eventOf(context), memberId(member)) && 'COMMON_FIELDS.COORDINATOR');
  return key ? inject(EventTexts).text(key) : '';
}

function paymentOf(member: EventRegistration, context: Context): string {
  const [texts, event] = [inject(EventTexts), eventOf(context)];
  const state = texts.payment(event, member);
  if (!state) return '';
  const { transaction_type, bank_name, check_number } = member.payment!;
  return [texts.fee(event, member), state, texts.lookup(transaction_type), bank_name, check_number]
    .filter(Boolean)
    .join(' · ');
}

async function getEventActiveViewData({ query }: ListContext<EventRegistration>) {
  const reply = await inject(Collections).of(eventRegistration).list(query, true);
  return {
    ...reply,
    rows: reply.rows.map((row) => ({
      ...row,
      user_profile: { ...row.user_profile, name: fullName(row.user_profile) },
    })),
  };
}

/** What was paid for an event before it became free stands beside the roles. */
const columnsFor = (hasFee: boolean) => [
  text('user_profile.name', 'COMMON_FIELDS.USER_NAME', 'user_profile.f_name'),
  fixed(text(hasFee ? 'user_profile.role' : 'user_profile.role_and_fee', 'COMMON_FIELDS.ROLE')),
  ...(hasFee ? [fixed(text('payment.text', 'EVENTS.REGISTRATION_FEE'))] : []),
  figure('check_in_datetime', 'COMMON_BUTTONS.BUTTON_CHECK_IN'),
  figure('check_out_datetime', 'COMMON_BUTTONS.BUTTON_CHECK_OUT'),
  actions(),
];

const members = kind<EventRegistration>(
  { ...eventRegistration, display: 'user_profile.name' },
  {
    title: 'EVENTS.REGISTRATIONS',
    base: '/events/events/:parentId/registrations',
    parent: under(event, { key: 'event.event_id' }),
    module: 'events',
    logAs: 'EventViewComponent',
    fields: {},
    actions: memberActions,
    list: {
      columns: columnsFor(true),
      cells: {
        'user_profile.role': roleOf,
        'payment.text': paymentOf,
        'user_profile.role_and_fee': (...row) => [roleOf(...row), paymentOf(...row)].filter(Boolean).join(' · '),
        'user_profile.presence': ({ check_in_datetime: came, check_out_datetime: left }) =>
          came ? inject(EventTexts).text(left ? 'EVENTS.CHECKED_OUT' : 'EVENTS.CHECKED_IN') : '',
      },
      lines: ['user_profile.name', ['user_profile.role', 'user_profile.presence'], 'payment.text'],
      picture: ({ user_profile }) => pictureOf(user_profile),
      create: false,
      tabs: TABS.map(([status, title, counter]): ListTab<EventRegistration> => ({
        label: `COMMON_BLOCK_TITLES.${title}`,
        query: [['statusfield', status]],
        count: (context) => eventOf(context)[counter] ?? 0,
      })),
      query: (context) => {
        const parent = eventOf(context);
        return seesAllMembers(parent, parent.eventRegistrationData, context)
          ? []
          : [['user_profile.user_profile_id', context.me]];
      },
      live: (context) => inject(NotificationService).changesOf('EVENTS', () => eventOf(context)._id),
      fetch: getEventActiveViewData,
    },
  },
);

/** The registrations of an event, for somebody who sees all of them or only their own. */
export const eventMembers = (seesAll: boolean, isOpen: boolean, hasFee: boolean): Kind<EventRegistration> => ({
  ...members,
  list: {
    ...members.list!,
    columns: columnsFor(hasFee),
    empty: seesAll ? 'EVENTS.NO_MEMBERS' : 'EVENTS.MEMBERS_HIDDEN',
  },
});
