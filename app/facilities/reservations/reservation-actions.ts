import { inject } from '@angular/core';
import { isFinished, mayCopy } from '../../../domain/facilities/reservations/reservation-rules.ts';
import type { FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import { Screen } from '../../core/screen.ts';
import type { ActionSteps, RecordActionTable } from '../../framework/actions/record-action.ts';
import { enterpriseLookups } from '../../framework/field-groups/field-group.ts';
import { Locator } from '../sites/locator.ts';

/** A finished reservation has no sheet on phones. */
const whileOpen: ActionSteps<FacilityReservation> = { when: (one) => !isFinished(one) };
const thenBack: ActionSteps<FacilityReservation> = { after: 'back' };

export const reservationActions: RecordActionTable<FacilityReservation> = {
  CHECKIN: {
    action: 'checkin',
    toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_CHECK_IN',
    logAs: 'checkInApi',
    view: thenBack,
  },
  CHECKOUT: {
    action: 'checkout',
    toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_CHECK_OUT',
    logAs: 'checkOutApi',
    view: thenBack,
  },
  EXTEND: {
    action: 'extend',
    go: (one, { pathTo }) => pathTo('extend', one),
    view: { when: (one) => !one.check_in_datetime },
  },
  REBOOK: {
    right: 'CREATE',
    go: (one, { pathTo }) => pathTo('copy', one),
    sheet: whileOpen,
    view: { when: mayCopy },
  },
  EDIT: { only: 'view', when: (one) => !!one.check_in_datetime },
  LOCATE: {
    run: (one) => inject(Locator).locate(one.facility.facility_id),
    logAs: 'singlelocate',
    sheet: whileOpen,
    view: whileOpen,
  },
  CANCELLED: {
    action: 'cancel',
    label: 'RESERVATIONS.CANCEL',
    ask: [
      {
        name: 'reason_cancel',
        label: 'RESERVATIONS.CANCEL_REASON',
        control: 'search',
        required: true,
        store: 'lookup',
        options: enterpriseLookups('REASONS_RESERVATION_CANCEL'),
      },
    ],
    cancelLabel: 'COMMON_BUTTONS.BUTTON_CLOSE',
    toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_CANCEL',
    logAs: 'recodeCancelApi',
    view: thenBack,
  },
  DELETE: {
    logAs: 'recodeDeleteApi',
    sheet: whileOpen,
    view: { ...thenBack, when: (one) => !(inject(Screen).phoneWindow() && isFinished(one)) },
  },
  VIEW: { sheet: whileOpen },
};
