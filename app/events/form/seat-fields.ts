import { hasFee, plainFee } from '../../../domain/events/event-rules.ts';
import type { Event } from '../../../domain/events/event.ts';
import { repeats } from '../../../domain/events/recurrence.ts';
import { currencies, defaultCurrency } from '../../framework/field-groups/currency-options.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';

const IN_FORMS = { in: ['create', 'edit'] } as const;

/** The field is empty while another fee is typed, which keeps its currency. */
const hasNoFee = ({ values }: FormContext<Event>) => !!values.registration_fee && !hasFee(values as Partial<Event>);

export const seatFields: KindLayout<Event> = {
  seat_limit: { label: 'EVENTS.SEAT_LIMIT' },
  seat_limit_buffer_percentage: { label: 'EVENTS.SEAT_BUFFER' },
  registration_fee: {
    ...IN_FORMS,
    label: 'EVENTS.REGISTRATION_FEE',
    // An edit is about one date alone.
    relabel: ({ values, mode }) =>
      mode === 'create' && repeats(values) ? 'EVENTS.REGISTRATION_FEE_PER_DATE' : undefined,
    control: 'amount',
    required: true,
    changed: (context) => (hasNoFee(context) ? { currency: defaultCurrency() } : undefined),
    send: ({ values }) => ({ registration_fee: plainFee(values.registration_fee) }),
  },
  currency: {
    ...IN_FORMS,
    label: 'COMMON_FIELDS.CURRENCY',
    control: 'search',
    options: currencies,
    locked: hasNoFee,
    send: true,
  },
};
