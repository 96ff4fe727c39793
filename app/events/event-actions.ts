import { inject, Injector } from '@angular/core';
import { Router } from '@angular/router';
import {
  type EventMemberStatus,
  eventRegistration,
  type EventRegistration,
} from '../../domain/events/event-registration.ts';
import {
  fullText,
  isFree,
  isOnline,
  isOpenEvent,
  isSeatLimitExceeded,
  ownsEvent,
  profileIdOf,
} from '../../domain/events/event-rules.ts';
import type { Event } from '../../domain/events/event.ts';
import { mayPay, owesFee } from '../../domain/events/member-rules.ts';
import { mayTake } from '../../domain/records/workflow.ts';
import { PageNavigation } from '../core/navigation/page-navigation.ts';
import { RightsService } from '../core/rights/rights-service.ts';
import { Screen } from '../core/screen.ts';
import type { RecordAction, RecordActionTable } from '../framework/actions/record-action.ts';
import type { PageContext } from '../framework/kinds/kind.ts';
import { ListState } from '../framework/lists/list-state.ts';
import { canLocate, EventPlaces } from './event-places.ts';
import { eventReason } from './event-reason.ts';
import { EventTexts } from './event-texts.ts';
import { EventsService } from './events-service.ts';

type Context = PageContext<Event>;

export const LIST_TABS = ['ACTIVE', 'REQUESTED', 'OTHERS'] as const;
const TAB_OF: { readonly [status in EventMemberStatus]?: (typeof LIST_TABS)[number] } = {
  is_active: 'ACTIVE',
  is_requested: 'REQUESTED',
};
export const isGuest = () => inject(RightsService).validateAccess();

const TOAST = 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_';
const CONFIRM = 'COMMON_CONFIRM_MESSAGES.CONFIRM_';

const isOnPage = ({ route }: Context) => route.snapshot.data['mode'] === 'view';
/** What ends on the previous page when it is done on the event's own. */
const leaves = (_event: Event, context: Context) => (isOnPage(context) ? 'back' : 'reload');

/** Asks in a dialog, whose code loads with the first one. */
const asking =
  (name: 'extendRecord' | 'pay', staysOnPage?: (event: Event) => boolean) => async (event: Event, context: Context) => {
    const [injector, navigation] = [inject(Injector), inject(PageNavigation)];
    const { EventDialogs } = await import('./view/event-dialogs.ts');
    const isDone = await injector.get(EventDialogs)[name](event);
    if (isDone && isOnPage(context) && !staysOnPage?.(event)) await navigation.returnOr(context.pathTo('list'));
  };

/** A list goes on to the tab where the event is now. */
async function thenToTab(sending: Promise<EventRegistration>): Promise<void> {
  const list = inject(ListState, { optional: true });
  const { registration_status_field: status } = await sending;
  void list?.openTab(LIST_TABS.indexOf(TAB_OF[status] ?? 'OTHERS'));
}

const registering: RecordAction<Event> = {
  icon: 'calendar-plus',
  guest: 'sign-in',
  refuse: (event) => isSeatLimitExceeded(event) && fullText(event),
  view: true,
};

/** A move of the person's own registration, offered by the rules of that. */
const own = (move: string, to: EventMemberStatus, more: RecordAction<Event>): RecordAction<Event> => ({
  right: true,
  view: true,
  send: ({ eventRegistrationData }) => inject(EventsService).updatememberstatus(eventRegistrationData!, to),
  ...more,
  when: (event, context) =>
    !!event.eventRegistrationData &&
    mayTake(eventRegistration, move, event.eventRegistrationData, context, event) &&
    (more.when?.(event, context) ?? true),
});

const attending = (action: 'checkin' | 'checkout', toast: string): RecordAction<Event> => ({
  action,
  toast: TOAST + toast,
  after: leaves,
  logAs: 'checkInOutApi',
  view: true,
});

/** Asked before a place is given up, be it one's own or somebody else's. */
export function leaveQuestion(
  { user_profile, payment }: EventRegistration,
  { route, me }: Pick<PageContext<never>, 'route' | 'me'>,
): string {
  const isLeaving = route.snapshot.data['isPhonePage'] && profileIdOf(user_profile) === me;
  const question = CONFIRM + (isLeaving ? 'LEAVE_EVENT' : 'CANCEL_PARTICIPATION');
  if (payment?.status !== 'PAID' || !payment.amount) return question;
  const texts = inject(EventTexts);
  return `${texts.text(question)} ${texts.text('EVENTS.FEE_STAYS')}`;
}

/** What a person does about their own place; the page shows these first. */
export const ownActions: RecordActionTable<Event> = {
  REQUEST: {
    ...registering,
    label: 'COMMON_BUTTONS.BUTTON_REGISTER',
    when: isFree,
    send: (event) => thenToTab(inject(EventsService).sendRequest(event)),
    toast: `${TOAST}REGISTER`,
  },
  PAID_REQUEST: {
    ...registering,
    action: 'REQUEST',
    label: 'EVENTS.REGISTER_AND_PAY',
    when: (event) => !isFree(event),
    run: asking('pay'),
    after: 'reload',
  },
  ACCEPT: own('ACCEPT_INVITE', 'is_active', {
    icon: 'calendar-check',
    when: (event) => !owesFee(event, event.eventRegistrationData!),
    toast: `${TOAST}ACCEPT`,
  }),
  PAY: {
    label: (event) => (event.Requested ? 'EVENTS.PAY' : 'EVENTS.ACCEPT_AND_PAY'),
    icon: 'credit-card',
    right: true,
    when: (event, { now }) => mayPay(event, event.eventRegistrationData, now),
    run: asking('pay', () => true),
    after: 'reload',
    view: true,
  },
  REJECT: own('REJECT_INVITE', 'is_rejected', { confirm: `${CONFIRM}REJECT_INVITE`, toast: `${TOAST}REJECT` }),
  RECONSIDER: own('UNDO', 'is_invited', {
    label: 'COMMON_BUTTONS.BUTTON_UNDO',
    icon: 'rotate-left',
    confirm: `${CONFIRM}UNDO_STATUS`,
    toast: `${TOAST}SUBMIT`,
  }),
  WITHDRAW: own('CANCEL_REQUEST', 'is_canceled', {
    label: 'COMMON_BUTTONS.BUTTON_CANCEL_REQUEST',
    icon: 'calendar-xmark',
    confirm: `${CONFIRM}CANCEL_REQUEST`,
    send: ({ _id }) => thenToTab(inject(EventsService).cancelEventRequest(_id)),
    toast: `${TOAST}CANCEL`,
  }),
  CHECKIN: attending('checkin', 'CHECK_IN'),
  CHECKOUT: attending('checkout', 'CHECK_OUT'),
  SCHEDULECALL: {
    right: 'CALL',
    when: (event, { now }) => isOnline(event) && !!event.event_url && isOpenEvent(event, now),
    run: (event) => inject(EventPlaces).join(event),
    view: true,
  },
  GIVE_UP: own('CANCEL_PARTICIPATION', 'is_canceled', {
    only: 'view',
    label: 'COMMON_BUTTONS.BUTTON_CANCEL_PARTICIPATION',
    icon: 'calendar-minus',
    when: (event, { me }) => !ownsEvent(event, me) && !event.eventRegistrationData!.check_in_datetime,
    confirm: ({ eventRegistrationData }, context) => leaveQuestion(eventRegistrationData!, context),
    toast: `${TOAST}CANCEL`,
  }),
};

export const eventActions: RecordActionTable<Event> = {
  VIEW: {
    go(event, { pathTo, menuQuery }) {
      const router = inject(Router);
      if (!inject(Screen).isMobileWindow())
        return router.createUrlTree([pathTo('view', event)], { queryParams: menuQuery });
      const tab = isGuest() ? 'OTHERS' : LIST_TABS[inject(ListState).question().tab];
      return `${pathTo('mobileview', event)}/${tab}`;
    },
  },
  ...ownActions,
  INVITE: { go: (event, { pathTo }) => pathTo('invite', event), view: true },
  EDIT: {},
  LOCATE: { when: canLocate, run: (event) => inject(EventPlaces).singlelocate(event), view: true },
  EXTEND: { action: 'extend', run: asking('extendRecord'), view: true },
  REBOOK: { go: (event, { pathTo }) => pathTo('copy', event), view: true },
  CANCELLED: {
    label: 'EVENTS.CANCEL_EVENT',
    action: 'cancel',
    explains(event) {
      const texts = inject(EventTexts);
      const told = texts.text('EVENTS.CANCEL_TEXT', { name: event.event_name });
      return isFree(event) ? told : `${told} ${texts.text('EVENTS.FEES_STAY')}`;
    },
    ask: [eventReason('reason_cancel', 'COMMON_FIELDS.REASON_CANCEL')],
    cancelLabel: 'COMMON_BUTTONS.BUTTON_CLOSE',
    toast: `${TOAST}CANCEL`,
    after: leaves,
    view: true,
  },
  ACTIVATE: { icon: 'toggle-on' },
  INACTIVATE: { icon: 'toggle-off' },
};
