import type { FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import type { AfterWrite } from '../../engine/records/hooks.ts';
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
} satisfies Record<string, Pick<Notice, 'type' | 'text'>>;

/** Tells people what somebody else has done with their time. */
export async function tellHolder({
  record: { _id, enterprise, facility, reserved_by, is_canceled },
  work,
  before,
}: AfterWrite<FacilityReservation>): Promise<void> {
  if (before && (before.is_canceled || !is_canceled)) return;
  await notify(work, {
    ...NOTICES[before ? 'cancelled' : 'booked'],
    to: [reserved_by.user_profile_id],
    enterprise,
    about: { page: 'RESERVATIONS', id: _id, name: facility.facility_name },
    route: `/facilityreservations/reservations/${_id}/view/VIEW`,
  });
}
