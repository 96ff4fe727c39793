import { durationFields, funFact } from '../../../domain/engagement/fun-facts/fun-fact.ts';
import { minutesBetween } from '../../../domain/dates/time-window.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { whereCallerCan } from '../../engine/records/where-caller.ts';

export default [
  page('FUNFACTS', {
    names: { en: 'Fun facts', hd: 'रोचक तथ्य', sp: 'Datos curiosos', te: 'ఆసక్తికర విషయాలు' },
    application: 'ENGAGEMENT',
    route: '/enterprises/funfacts/list',
    tables: ['funfacts'],
    access: { admin: ['CREATE', 'EDIT', 'DELETE'], external: ['VIEW'] },
    places: [{ menu: 'TAKE_PART', icon: 'lightbulb', order: 450 }],
    search: { view: '/enterprises/funfacts/:id/view' },
  }),
  page('ENTERPRISE_FUNFACTS', {
    names: {
      en: 'Enterprise fun facts',
      hd: 'संस्था के रोचक तथ्य',
      sp: 'Datos curiosos de la entidad',
      te: 'సంస్థ ఆసక్తికర విషయాలు',
    },
    application: 'ENGAGEMENT',
    route: '/enterprises/:id/funfacts',
    tables: ['funfacts'],
    access: { admin: ['VIEW'] },
    places: [{ menu: 'ADMIN', icon: 'lightbulb', order: 319, below: 'ENTERPRISES' }],
  }),
  collection(funFact, {
    sort: 'display_start_datetime$-1',
    // Readers see a fact while it is on display.
    async visible({ work }) {
      const now = work.now.toISOString();
      const onDisplay = [
        { path: 'is_enabled', is: true },
        { path: 'display_start_datetime', to: now },
        { path: 'display_end_datetime', from: now },
      ];
      return { any: [await whereCallerCan(work, 'FUNFACTS', 'EDIT'), { all: onDisplay }] };
    },
    beforeWrite({ draft, before }) {
      const { display_start_datetime, display_end_datetime } = { ...before, ...draft };
      Object.assign(draft, durationFields(minutesBetween(display_start_datetime, display_end_datetime)!));
    },
  }),
];
