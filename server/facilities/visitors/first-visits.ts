import { endAfter } from '../../../domain/dates/time-window.ts';
import { beacon } from '../../../domain/facilities/sites/beacon.ts';
import { visitorHistory } from '../../../domain/facilities/visitors/visitor-history.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../../social/index.ts';
import { eventPartOf, nearestRegistration, visitAt } from './visit-facts.ts';

const VISITORS = [
  [1, 'ridge.athlete'],
  [1, 'ridge.coach'],
  [3, 'harbour.employee'],
] as const;

export default seed('visits', 46, async ({ work, add, enterprise, daysFromNow }) => {
  for (const [place, [id, account]] of VISITORS.entries()) {
    const { user_profile_id, f_name, l_name } = (await demoCommunity(work, id)).named(account);
    const beacons = await work.records.find(beacon, { path: 'enterprise.enterprise_id', is: id }, { sort: '_id$1' });
    const arrived = daysFromNow(-1 - place, 8);
    const visits = [];
    for (const [stop, met] of beacons.slice(place % 2, 3 + place).entries())
      visits.push(await visitAt(work, met, endAfter(arrived, 4 + stop * 37)!));
    const registered = await nearestRegistration(work, user_profile_id);
    await add(visitorHistory, {
      enterprise: enterprise(id),
      visitor: { user_profile_id, f_name, l_name },
      visitor_activities: visits.filter((visit) => !!visit),
      event: registered && eventPartOf(registered.held),
    });
  }
});
