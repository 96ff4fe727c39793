/*
 * Asks for what is needed to extend an event or to pay its fee, and sends the answer. Both dialogs
 * keep a current copy of the event outside the form, and their `renew` steps reread that copy when
 * the event has changed meanwhile. If what the person agreed to, the times or the fee, may no
 * longer hold, a conflict error carries the new values back into the dialog. The layouts above the
 * class read the same copy, so a reread also updates the amounts on display.
 */
import { inject, Injectable, type Signal, signal } from '@angular/core';
import { durationParts } from '../../../domain/dates/duration.ts';
import type { FeePayment } from '../../../domain/events/event-registration.ts';
import { feeOf } from '../../../domain/events/event-rules.ts';
import type { Event } from '../../../domain/events/event.ts';
import { PaymentGateway } from '../../commerce/index.ts';
import { amountText } from '../../core/amounts.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { ApiError } from '../../core/rest/api-error.ts';
import { fieldList } from '../../framework/field-groups/field-group.ts';
import { timeWindow } from '../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { FormDialogs } from '../../framework/forms/form-dialogs.ts';
import type { Layout } from '../../framework/forms/layout.ts';
import { eventReason } from '../event-reason.ts';
import { EventTexts } from '../event-texts.ts';
import { EventsService } from '../events-service.ts';
import { EDIT_CODES } from '../form/refusal-texts.ts';

const SOURCE = 'EventViewComponent';
const EDITED = { toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT', announce: 'events' };

const EXTENSION: Layout = [
  eventReason('reason_extend', 'RESERVATIONS.EXTEND_REASON'),
  ...fieldList(
    timeWindow({
      start: 'start_datetime',
      end: 'extend_time',
      zone: true,
      duration: { name: 'duration', only: true },
      // The zone only changes how the times read.
      fields: {
        $zone: { changed: undefined },
        start_datetime: { locked: true, derive: undefined },
        extend_time: { label: 'EVENTS.NEW_END' },
      },
    }),
  ),
];

type Paying = FormContext<FeePayment>;
/**
 * The optional chaining matters while no payment type is chosen yet: the conditions built on this
 * are then simply false for both CHECK and PAYMENT.
 */
const paysBy = ({ values }: Paying) => values.transaction_type?.lookup_name;
const isOnline = (context: Paying) => paysBy(context) === 'PAYMENT';

/**
 * Spread into the three check fields, so they appear together and are required only while CHECK is
 * the chosen type.
 */
const CHECK = {
  section: 'COMMON_FIELDS.CHECK_DETAILS',
  required: true,
  when: (context: Paying) => paysBy(context) === 'CHECK',
};
/**
 * Shown for every type but PAYMENT. The fields are display only; the amount that is sent comes
 * from the event, not from the form.
 */
const FEE = {
  section: 'COMMON_BLOCK_TITLES.AMOUNT_DETAILS',
  control: 'shown' as const,
  when: (context: Paying) => !isOnline(context),
};

/**
 * Takes the signal and not the event itself, so that amount and currency are read anew after the
 * event has been reread.
 */
const paymentFor = (event: Signal<Event>): Layout<FeePayment> => [
  {
    name: 'transaction_type',
    label: 'BANK_DETAILS.TRANSACTION_TYPE',
    control: 'select',
    required: true,
    pick: 0,
    async options({ enterprise: { enterprise_id } }) {
      // Both `inject` calls run before the first await. After an await the injection context is
      // gone and `inject` would throw, so neither may move below it.
      const [types, hasGateway] = await Promise.all([
        inject(ConfigurationService).lookupOptions('TRANSACTION_TYPES', '', enterprise_id),
        inject(PaymentGateway).available(enterprise_id),
      ]);
      // Without a gateway the online type is left out: CHECK and PAYMENT become CHECK alone. With
      // one, the list passes unchanged.
      return types.filter(({ lookup_name }) => hasGateway || lookup_name !== 'PAYMENT');
    },
  },
  {
    name: '$next',
    label: 'EVENTS.WHAT_FOLLOWS',
    control: 'shown',
    view: { text: (context) => (isOnline(context) ? 'EVENTS.PAYS_ONLINE' : 'EVENTS.PAYS_IN_PERSON') },
  },
  { name: 'bank_name', label: 'BANK_DETAILS.BANK_NAME', control: 'text', max: 200, ...CHECK },
  { name: 'check_number', label: 'BANK_DETAILS.CHECK_NUMBER', control: 'text', max: 20, ...CHECK },
  { name: 'check_date', label: 'EVENTS.CHECK_DATE', control: 'date', ...CHECK },
  { ...FEE, name: 'amount', label: 'COMMON_FIELDS.AMOUNT', view: { text: () => amountText(feeOf(event())) } },
  { ...FEE, name: 'currency', label: 'COMMON_FIELDS.CURRENCY', view: { text: () => event().currency?.lookup_name } },
];

/**
 * Shaped like a server's conflict answer, so the dialog can treat it as any other failure.
 * `changes` fills the placeholder in the text.
 */
const lookAgain = (changes: string) =>
  new ApiError({ status: 409, error: { code: 'CHANGED_MEANWHILE', text: 'ACTIONS.LOOK_AGAIN', values: { changes } } });

/** What is asked before an event is extended or paid for. Each tells whether it was done. */
@Injectable({ providedIn: 'root' })
export class EventDialogs {
  readonly #dialogs = inject(FormDialogs);
  readonly #events = inject(EventsService);
  readonly #gateway = inject(PaymentGateway);
  readonly #texts = inject(EventTexts);

  async extendRecord(event: Event): Promise<boolean> {
    const { enterprise, start_datetime, end_datetime, duration } = event;
    // The copy that the rule and the request both use; `renew` replaces it. If its duration is 60,
    // an answer of 60 is refused and 90 is accepted, and after a reread the new duration becomes
    // the limit.
    let latest = event;
    return !!(await this.#dialogs.ask({
      title: 'COMMON_BUTTONS.BUTTON_EXTEND',
      text: this.#texts.text('EVENTS.EXTEND_TEXT', { duration: this.#texts.duration(duration) }),
      layout: EXTENSION,
      values: { start_datetime, duration, extend_time: end_datetime },
      place: { enterprise },
      submitLabel: 'COMMON_BUTTONS.BUTTON_EXTEND',
      cancelLabel: 'COMMON_BUTTONS.BUTTON_CLOSE',
      submit: {
        ...EDITED,
        rules: [
          ({ values }) =>
            Number(values['duration']) > latest.duration ? undefined : 'COMMON_VALIDATION_MESSAGES.VALID_DURATION',
        ],
        codes: EDIT_CODES,
        // The form holds the duration as a single number of minutes. The request carries that
        // number as well as the parts it splits into.
        send: ({ values: { duration: minutes, reason_extend } }) =>
          this.#events.editstatus(latest, { ...durationParts(Number(minutes)), duration: minutes, reason_extend }),
        renew: async () => {
          const before = latest;
          // Replaced before the comparison, so even when the error below is thrown, the next try
          // is made against the newest event.
          latest = await this.#events.get(event._id);
          const times = [latest.start_datetime, latest.end_datetime] as const;
          // Only start and end count. If something else about the event changed, the extension
          // still means the same and may go on; if either time moved, the person has to see the
          // new times first.
          if (times.join() === [before.start_datetime, before.end_datetime].join()) return true;
          throw lookAgain(times.map((time) => this.#texts.moment(time)).join(' – '));
        },
        log: [SOURCE, 'extendRecord'],
      },
    }));
  }

  /** An online payment leaves the app for the gateway's page, and so is not done here. */
  async pay(event: Event): Promise<boolean> {
    // Dialog text, layout and request all read this one signal, so the fee that is shown and the
    // fee that is sent cannot drift apart.
    const paying = signal(event);
    const reread = async () => paying.set(await this.#events.get(event._id));
    const values = await this.#dialogs.ask<FeePayment>({
      title: 'EVENTS.REGISTRATION_FEE',
      text: () => this.#texts.text('EVENTS.FEE_TEXT', { name: event.event_name, fee: this.#texts.fee(paying()) }),
      layout: paymentFor(paying),
      place: { enterprise: event.enterprise },
      submitLabel: 'EVENTS.PAY',
      submit: {
        send: async ({ values }) => {
          // Spread after the form's values, so the event's own fee and currency win over anything
          // of the same name in the form.
          const agreed = { amount: feeOf(paying()), currency: paying().currency };
          const order = await this.#events.generateCheckSum(paying(), { ...values, ...agreed } as FeePayment);
          // Without an order id there is nothing to take to the gateway, and the sending ends here
          // as done.
          if (!order.orderId) return;
          // Should the gateway refuse, the next try is for the registration that exists now.
          await reread();
          await this.#gateway.pay(order as Required<typeof order>);
        },
        // Ends in an error even after a good reread: the person must see the current fee and
        // submit again before anything is paid.
        renew: async () => {
          await reread();
          throw lookAgain(this.#texts.fee(paying()));
        },
        // Online there is no success message, because the payment is still to be made on the
        // gateway's page.
        toast: (context) => (isOnline(context) ? undefined : 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_REGISTER'),
        announce: 'events',
        log: [SOURCE, 'generateCheckSum'],
      },
    });
    // False when the dialog gave no values, and also for an online payment that was sent, since
    // its outcome is not known here.
    return !!values && values.transaction_type?.lookup_name !== 'PAYMENT';
  }
}
