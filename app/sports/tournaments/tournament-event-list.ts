import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import type { ListDeclaration } from '../../framework/lists/list-declaration.ts';
import { SportNames } from '../../social/index.ts';
import { pictureAt } from '../teams/pictures.ts';
import { statusText } from './status-text.ts';
import { matchViewPath } from './tournament-event-actions.ts';
import { stateCell } from '../../framework/table/record-state.ts';

/** How matches look in any list. */
export const matchRows: ListDeclaration<TournamentEvent> = {
  columns: 'getiotEventsColumnHeaders',
  cells: {
    sport_name: ({ sport_name }) => inject(SportNames).of(sport_name),
    statusDisplay: ({ statusDisplay, is_enabled }) =>
      is_enabled === false
        ? stateCell(inject(TranslateService).instant('LISTS.INACTIVE') as string, 'INACTIVE')
        : stateCell(statusText(statusDisplay), statusDisplay),
  },
  links: ['iot_event_name'],
  linkTo: ({ _id }) => matchViewPath(_id),
  lines: ['iot_event_name', ['tournament.tournament_name', 'sport_name'], ['start_datetime', 'statusDisplay']],
  picture: ({ iot_event_image_path, iot_event_image_name }) => pictureAt(iot_event_image_path, iot_event_image_name),
  empty: 'TOURNAMENTS.NO_MATCHES',
};

export const matchTabs: ListDeclaration<TournamentEvent>['tabs'] = [
  { label: 'TOURNAMENTS.ONGOING', name: 'liveevents' },
  { label: 'TOURNAMENTS.FUTURE', name: 'futureevents' },
  { label: 'TOURNAMENTS.CLOSED', name: 'closedevents' },
];
