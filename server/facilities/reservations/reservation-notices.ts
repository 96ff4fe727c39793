import { isOpen } from '../../../domain/facilities/reservations/reservation-rules.ts';
import type { FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import type { AfterWrite, BeforeRemove } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { notify, type Notice } from '../../notifications/index.ts';

const NOTICES = {
  booked: {
    type: 'UPDATE',
    text: {
      en: '{actor} has reserved {name} for you',
      hd: '{actor} ने आपके लिए {name} आरक्षित किया है',
      sp: '{actor} ha reservado {name} para ti',
      te: '{actor} మీ కోసం {name} రిజర్వ్ చేశారు',
    },
  },
  cancelled: {
    type: 'CANCELLATION',
    text: {
      en: '{actor} has cancelled your reservation of {name}',
      hd: '{actor} ने {name} का आपका आरक्षण रद्द कर दिया है',
      sp: '{actor} ha cancelado tu reserva de {name}',
      te: '{actor} {name} కోసం మీ రిజర్వేషన్‌ను రద్దు చేశారు',
    },
  },
  moved: {
    type: 'UPDATE',
    text: {
      en: '{actor} has changed the time of your reservation of {name}',
      hd: '{actor} ने {name} के आपके आरक्षण का समय बदल दिया है',
      sp: '{actor} ha cambiado la hora de tu reserva de {name}',
      te: '{actor} {name} కోసం మీ రిజర్వేషన్ సమయాన్ని మార్చారు',
    },
  },
  deleted: {
    type: 'CANCELLATION',
    text: {
      en: '{actor} has deleted your reservation of {name}',
      hd: '{actor} ने {name} का आपका आरक्षण हटा दिया है',
      sp: '{actor} ha eliminado tu reserva de {name}',
      te: '{actor} {name} కోసం మీ రిజర్వేషన్‌ను తొలగించారు',
    },
  },
} satisfies Record<string, Pick<Notice, 'type' | 'text'>>;

const PAGE = '/facilityreservations/reservations';

const tell = (
  work: Work,
  what: keyof typeof NOTICES,
  { _id, enterprise, facility, reserved_by }: FacilityReservation,
) =>
  notify(work, {
    ...NOTICES[what],
    to: [reserved_by.user_profile_id],
    enterprise,
    about: { page: 'RESERVATIONS', id: _id, name: facility.facility_name },
    route: what === 'deleted' ? PAGE : `${PAGE}/${_id}/view/VIEW`,
  });

const isMoved = (before: FacilityReservation, { start_datetime, end_datetime }: FacilityReservation) =>
  before.start_datetime !== start_datetime || before.end_datetime !== end_datetime;

/** Tells people what somebody else has done with their time. */
export async function tellHolder({
  record,
  work,
  before,
}: Pick<AfterWrite<FacilityReservation>, 'record' | 'work' | 'before'>): Promise<void> {
  if (!before) await tell(work, 'booked', record);
  else if (before.is_canceled) return;
  else if (record.is_canceled) await tell(work, 'cancelled', record);
  else if (isMoved(before, record)) await tell(work, 'moved', record);
}

/** What is over already is no loss. */
export async function tellOfRemoval({ record, work }: BeforeRemove<FacilityReservation>): Promise<void> {
  if (isOpen(record, work)) await tell(work, 'deleted', record);
}
