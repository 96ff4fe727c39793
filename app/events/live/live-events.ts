import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import { displayStatusOf } from '../../../domain/events/event-rules.ts';
import type { Event } from '../../../domain/events/event.ts';
import { liveEvent, liveEventOnSale } from '../../../domain/events/live/live-event.ts';
import { sportText } from '../../../domain/sports/teams/sport.ts';
import { Collections } from '../../core/rest/collections.ts';
import { kind } from '../../framework/kinds/kind.ts';
import type { ListDeclaration } from '../../framework/lists/list-declaration.ts';
import { linkCell } from '../../framework/table/link-cell.ts';
import { EventTexts } from '../event-texts.ts';
import { events } from '../events.ts';
import { liveActions, saleActions } from './live-event-actions.ts';
import { NextEvent } from './next-event.ts';
import { stateCell } from '../../framework/table/record-state.ts';

const texts = () => inject(EventTexts);

const statusCell = (one: Event, { now }: { now: Date }) =>
  stateCell(texts().status(one, now), displayStatusOf(one, now));

const list: ListDeclaration<Event> = {
  columns: 'getLiveEventsColumnHeaders',
  cells: {
    // A table's rows take no taps, and those on sale have no View either.
    event_name: ({ _id, event_name: text }, { can, menuQuery }) =>
      can(['TOURNAMENT_EVENTS', 'VIEW'])
        ? {
            text,
            markup: linkCell(text, `event_name${_id}`, `/sports/sporttournamenteventview/view/${_id}`, menuQuery),
          }
        : text,
    tournament_name: ({ tournament }) => tournament?.tournament_name,
    sport_name: ({ sport_name = '' }) => {
      const translator = inject(TranslateService);
      return sportText(sport_name, (key) => translator.instant(key) as string);
    },
    start_datetime: (one) => texts().moment(one.start_datetime),
    default_end_datetime: (one) => texts().moment(one.end_datetime),
    statusDisplay: statusCell,
    'status.line': statusCell,
  },
  lines: ['event_name', ['tournament.tournament_name', 'sport_name'], ['start_datetime', 'status.line']],
  picture: events.list!.picture,
  empty: 'PUBLIC_EVENTS.NO_LIVE_EVENTS',
  header: {
    CREATE: {
      label: 'COMMON_BUTTONS.BUTTON_CREATE',
      icon: 'plus',
      right: ({ can }) => can(['LIVE_EVENTS', 'CREATE']) && can(['TOURNAMENT_EVENTS', 'CREATE']),
      go: () => '/selvano/tournamentevents/create',
    },
  },
  live: () => inject(NextEvent).started,
  async fetch({ kind: { core }, query }, force) {
    // The countdown stands above the rows, which it must not push down.
    const countdown = inject(NextEvent).getFutureEvents(core, query);
    const [page] = await Promise.all([inject(Collections).of(core).list(query, force), countdown]);
    return page;
  },
};

export const liveEvents = kind(liveEvent, {
  title: 'NEW_VARIABLES.LIVE_EVENTS',
  base: '/events/liveevents',
  paths: { list: '/events/liveevents/list' },
  fields: {},
  actions: liveActions,
  list: { ...list, rowPage: listPageNamesEnum.LIVE_EVENTS },
  logAs: 'LiveEventsListComponent',
});

export const liveEventsOnSale = kind(liveEventOnSale, {
  title: 'PUBLIC_EVENTS.ON_SALE',
  base: '/events/buyliveevents',
  paths: { list: '/events/buyliveevents/list' },
  module: 'liveevents',
  fields: {},
  actions: saleActions,
  list: {
    ...list,
    rowPage: listPageNamesEnum.BUY_LIVE_EVENTS,
    query: () => [['status', 'OTHERS']],
    empty: 'PUBLIC_EVENTS.NONE_ON_SALE',
  },
  logAs: 'LiveEventsListComponent',
});
