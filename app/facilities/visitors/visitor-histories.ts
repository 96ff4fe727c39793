import { inject } from '@angular/core';
import { visitorHistory, type VisitorHistory } from '../../../domain/facilities/visitors/visitor-history.ts';
import { datetime } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { figure, fixed, text } from '../../framework/columns/column.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { listBlock } from '../../framework/lists/list-block.ts';
import { Locator } from '../sites/locator.ts';

const BASE = '/visitorhistory/visitorhistory';

const nameOf = (person?: VisitorHistory['visitor'] | null) => (person ? `${person.l_name}, ${person.f_name}` : '');
const lastVisit = ({ visitor_activities }: VisitorHistory) => visitor_activities.at(-1);

interface VisitRow extends StoredRecord {
  beaconName: string;
  facilityName: string;
  kiosk_id?: string;
  visitedAt?: string;
  facilityOwner: string;
}

const visitRow = core<VisitRow>({
  path: visitorHistory.path,
  page: 'VISITOR_HISTORY',
  display: 'facilityName',
  fields: { visitedAt: datetime() },
});

/** The visits inside one visitor's record. */
const visits = kind(visitRow, {
  title: 'VISITORS.VISITS',
  base: BASE,
  fields: {},
  list: {
    columns: [
      fixed(text('beaconName', 'NEW_VARIABLES.BEACON_NAME')),
      fixed(text('facilityName', 'NEW_VARIABLES.FACILITY_NAME')),
      fixed(text('kiosk_id', 'NEW_VARIABLES.KIOSK_ID')),
      figure('visitedAt', 'NEW_VARIABLES.VISITED_AT'),
      text('facilityOwner', 'NEW_VARIABLES.FACILITY_OWNER'),
    ],
    lines: [['facilityName', 'kiosk_id'], 'visitedAt', ['beaconName', 'facilityOwner']],
    empty: 'VISITORS.NO_VISITS',
    fetch: async ({ parent }) =>
      (parent as VisitorHistory).visitor_activities.map(
        ({ beacon, facility, facility_owner, kiosk_id, visitedAt }, place) =>
          ({
            _id: place + 1,
            beaconName: beacon.beacon_name,
            facilityName: facility.facility_name,
            facilityOwner: nameOf(facility_owner),
            kiosk_id,
            visitedAt,
          }) as VisitRow,
      ),
  },
});

export const visitorHistories = kind(visitorHistory, {
  title: 'COMMON_PAGE_TITLES.VISITOR_HISTORY',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    $name: shown('NEW_VARIABLES.VISITOR_NAME', ({ values }) => nameOf(values.visitor)),
    'event.event_name': shown('NEW_VARIABLES.EVENT_NAME'),
    'event.venue_details': shown('COMMON_ADDRESS_BLOCK.VENUE'),
    $visits: listBlock(visits, { inputs: { toolbar: false } }),
  },
  actions: {
    LOCATE: {
      label: 'NOTIFICATIONS.LOCATE',
      when: (one) => !!lastVisit(one),
      run: (one) => inject(Locator).locate(lastVisit(one)!.facility.facility_id),
      view: true,
    },
    VIEW: { sheet: false },
  },
  // A row shows where the visitor was seen last.
  list: {
    columns: 'getVisitorHistoryHeaders',
    cells: {
      visitorName: ({ visitor }) => nameOf(visitor),
      'visitorActivityObj.beacon.beacon_name': (one) => lastVisit(one)?.beacon.beacon_name,
      'visitorActivityObj.facility.facility_name': (one) => lastVisit(one)?.facility.facility_name,
      'visitorActivityObj.kiosk_id': (one) => lastVisit(one)?.kiosk_id,
      'visitor.name': ({ visitor }) => nameOf(visitor),
      'visitor.seen': (one) => {
        const last = lastVisit(one);
        return (
          last && `${last.facility.facility_name} · ${inject(DatesService).dbTimezoneFormatWithHours(last.visitedAt)}`
        );
      },
    },
    lines: ['visitor.name', 'visitor.seen', 'event.event_name'],
    sortAs: { visitorName: 'visitor.f_name' },
    empty: 'VISITORS.NONE',
  },
  view: { title: ({ visitor }) => nameOf(visitor) },
});
