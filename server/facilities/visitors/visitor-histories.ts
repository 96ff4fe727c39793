import { beacon } from '../../../domain/facilities/sites/beacon.ts';
import { coolOffMs } from '../../../domain/facilities/visitors/beacon-messages.ts';
import { visitorHistory, type VisitorHistory } from '../../../domain/facilities/visitors/visitor-history.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { badRequest, missing, notAllowed, notValid } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { page } from '../../engine/pages/page.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { namePrivateEvents } from '../reservations/private-events.ts';
import { inUse } from './beacon-messages.ts';
import { eventPartOf, kioskAttributeOf, nearestRegistration, visitAt } from './visit-facts.ts';

/** Of a sent visit only the beacon is believed. Stored visits stay, whatever list the device sends back. */
async function appendVisits(draft: Draft<VisitorHistory>, work: Work, before?: VisitorHistory): Promise<void> {
  const visits = [...(before?.visitor_activities ?? [])];
  const sighted = (draft.visitor_activities ?? []).filter((one) => !valueAt(one, 'visitedAt'));
  for (const id of new Set(sighted.map((one) => Number(valueAt(one, 'beacon.beacon_id'))))) {
    const met = await work.records.first(beacon, {
      all: [
        { path: '_id', is: id },
        { path: 'enterprise.enterprise_id', is: (before ?? draft).enterprise!.enterprise_id },
        inUse,
      ],
    });
    const visit = met && (await visitAt(work, met, work.now.toISOString()));
    if (!visit) throw notValid('beacon');
    const last = visits.findLast((one) => one.beacon.beacon_id === id);
    if (!last || work.now.getTime() >= Date.parse(last.visitedAt!) + coolOffMs(met)) visits.push(visit);
  }
  draft.visitor_activities = visits;
}

export default [
  page('VISITOR_HISTORY', {
    names: { en: 'Visitor history', hd: 'आगंतुक इतिहास', sp: 'Historial de visitantes', te: 'సందర్శకుల చరిత్ర' },
    application: 'FACILITIES',
    route: '/visitorhistory/visitorhistory/list',
    tables: ['visitorshistory'],
    folder: 'heatmap',
    access: { admin: ['VIEW', 'LOCATE'] },
    places: [{ menu: 'PLACES', icon: 'shoe-prints', order: 450 }],
    searchFields: ['visitor.f_name', 'visitor.l_name', 'event.event_name'],
  }),

  collection(visitorHistory, {
    access: {
      read: 'own',
      create: 'external',
      change: 'own',
      remove: 'nobody',
      fields: ['visitor', 'visitor_activities'],
    },
    upsertBy: ['visitor.user_profile_id'],
    sort: 'updatedAt$-1',
    present: ({ records, work }) => namePrivateEvents(work, records),
    async beforeWrite({ draft, work, before }) {
      const { profileId, person } = work.caller;
      if (Number((before ?? draft).visitor?.user_profile_id) !== profileId) throw notAllowed();
      draft.visitor = { user_profile_id: profileId, f_name: person.f_name, l_name: person.l_name };
      await appendVisits(draft, work, before);
      if (before) return;
      if (!draft.visitor_activities!.length) throw missing('visitor_activities');
      const registered = await nearestRegistration(work, profileId);
      if (!registered) throw notAllowed('A first visit needs an event registration', 'REFUSALS.FIRST_VISIT');
      draft.event = eventPartOf(registered.held);
    },
  }),

  route('GET', 'api/v1/facilitytypeattributes/:id', {
    async handle(work, { params }) {
      const id = Number(params['id']);
      if (!Number.isSafeInteger(id)) throw badRequest('Which facility?');
      const place = await findReadable(work.server.collection('facilities')!, id, work);
      return kioskAttributeOf(place as Facility) ?? { attribute_name: 'KIOSK_ID', attribute_values: [] };
    },
  }),
];
