import { inject } from '@angular/core';
import { pageEnum } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import {
  sportspeople,
  type Sportsperson,
  type SportspersonType,
} from '../../../domain/sports/athletes/sportsperson.ts';
import { creatingUser, RequestNames, userActions } from '../../admin/index.ts';
import type { RecordAction, RecordActionTable } from '../../framework/actions/record-action.ts';
import { actions, fixed, text } from '../../framework/columns/column.ts';
import { kind, type Kind, type PageContext } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import { EnterpriseSports } from '../../social/index.ts';
import { CareerStats } from '../statistics/career-stats.ts';
import { StatsEntryRights } from '../statistics/entry-rights.ts';
import { portraitOf } from './cards.ts';
import { StarPages } from './star-pages.ts';

type Context = PageContext<Sportsperson>;

const sportNameStr = (person: Sportsperson) => inject(RequestNames).sportsOf({ user_profile_id: person });

/** The server judges changes of a profile by the rights of the users page. */
const managing = (right: RightsField & keyof typeof userActions): RecordAction<Sportsperson> => ({
  ...userActions[right],
  right: ({ can }: Context) => can(right) && can(['USERS', right]),
});

const viewing = (type: SportspersonType): RecordAction<Sportsperson> => ({
  async run(person, { menuQuery }) {
    const pages = inject(StarPages);
    await pages.open(type, person, await pages.firstSportOf(person), menuQuery);
  },
  sheet: { run: (person, { menuQuery }) => inject(StarPages).formatSportsActionSheetData(type, person, menuQuery) },
});

const listOf = (type: SportspersonType, own: RecordActionTable<Sportsperson> = {}) => {
  const module = type.toLowerCase();
  return kind(sportspeople[type], {
    title: `USERS.${type}`,
    base: `/${module}/${module}`,
    paths: { list: `/${module}/${module}/list`, edit: '/users/users/:id/edit' },
    fields: {},
    actions: {
      VIEW: viewing(type),
      OPEN: { only: 'tap', right: 'VIEW', run: viewing(type).run },
      ...userActions,
      EDIT: managing('EDIT'),
      ACTIVATE: managing('ACTIVATE'),
      INACTIVATE: managing('INACTIVATE'),
      ...own,
    },
    list: {
      columns: 'getAthletesColumnHeaders',
      // The rule of the call action knows profiles by this name alone.
      rowPage: pageEnum.USERS,
      title: ({ route }) => (route.snapshot.paramMap.has('groupId') ? `STAR_PAGES.${type}_OF_GROUP` : undefined),
      cells: { sportNameStr, sports: sportNameStr },
      lines: ['display_name', 'sports'],
      picture: portraitOf,
      empty: `STAR_PAGES.NO_${type}`,
      tiles: true,
      header: { CREATE: creatingUser(type), IMPORT: importing('users', { right: ['USERS', 'IMPORT'], page: type }) },
      filters: {
        fields: {
          sportIds: {
            label: 'COMMON_PAGE_TITLES.SPORT',
            control: 'select',
            store: 'id',
            options: ({ enterprise }) => inject(EnterpriseSports).getUserSportslist(enterprise.enterprise_id),
          },
        },
      },
      query: ({ route: { snapshot }, values }) => [
        ['selected_group_id', snapshot.paramMap.get('groupId')],
        ['sports.sport_id', values['sportIds'] ? undefined : snapshot.queryParamMap.get('sportid')],
      ],
    },
    logAs: type === 'ATHLETES' ? 'AthletesListComponent' : 'CoachesListComponent',
  });
};

/** Coaches keep the figures and goals of their own sports only. */
const keeping = (may: 'mayEditCareer' | 'maySetGoals'): RecordAction<Sportsperson> => ({
  right: () => inject(StatsEntryRights)[may](),
  when: ({ sports = [] }) => sports.some(({ sport_id }) => inject(StatsEntryRights)[may](sport_id)),
});

export const athletes = listOf('ATHLETES', {
  STATS_CREATE: { ...keeping('mayEditCareer'), run: (athlete) => inject(CareerStats).edit(athlete) },
  GOALSETTINGS: { ...keeping('maySetGoals'), go: ({ _id }) => `/goalsettings/goalsettings/coach/${_id}` },
});
export const coaches = listOf('COACHES');

/** For those who are not told the names that people sign in with. */
export const withoutUserNames = (list: Kind<Sportsperson>) =>
  mount(list, {
    base: list.base,
    paths: list.paths,
    list: {
      columns: [
        text('enterprise.short_name', 'COMMON_PAGE_TITLES.SCHOOL'),
        text('f_name', 'COMMON_FIELDS.FIRST_NAME'),
        text('l_name', 'COMMON_FIELDS.LAST_NAME'),
        fixed(text('sportNameStr', 'COMMON_PAGE_TITLES.SPORTS')),
        actions('users'),
      ],
    },
  });
