/*
 * Declares the sports catalogue and a second mount of the same sports that leads to an
 * enterprise's own settings. In the catalogue an enterprise other than the owner can open a sport,
 * but finds its fields locked and the submit button gone. The second mount leaves the sport record
 * alone: its switch writes to the sports managers, and its edit and view actions go to addresses
 * that carry the sport's id.
 */
import { inject } from '@angular/core';
import { sport, type Sport } from '../../../domain/sports/teams/sport.ts';
import { sportsManager } from '../../../domain/sports/teams/sports-manager.ts';
import { Collections } from '../../core/rest/collections.ts';
import { actions, enabled, fixed, text } from '../../framework/columns/column.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { listBlock } from '../../framework/lists/list-block.ts';
import { sportPicture } from './pictures.ts';
import { sportEnterprises } from './sport-enterprises.ts';

/** The platform's sports are the same for all, so only their owner changes them. */
const isOthers = ({ record, enterprise }: FormContext<Sport>) =>
  !!record && record.enterprise.enterprise_id !== enterprise.enterprise_id;

/**
 * Carries the sport's id, which is enough for the target page to find the settings of the selected
 * enterprise.
 */
const managerPath = ({ _id }: Sport) => `/sports/sports/${_id}/managesports`;
/**
 * This column and the next are shared by both lists, so a change here shows in the catalogue and
 * in the manager's list.
 */
const name = text('display_name', 'COMMON_PAGE_TITLES.SPORT');
const description = fixed(text('description', 'COMMON_FIELDS.DESCRIPTION'));

/**
 * With a sport owned by enterprise 3 and enterprise 8 acting, isOthers is true: the fields lock,
 * the owner is named and the submit button goes. On create there is no record yet, so isOthers is
 * false and the fields stay open.
 */
export const sports = kind(sport, {
  title: 'COMMON_PAGE_TITLES.SPORTS',
  base: '/sports/sports',
  paths: { list: '/sports/sports/list' },
  fields: {
    sport_name: { label: 'SPORT_PAGES.SPORT_NAME', in: ['create'] },
    display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME', locked: isOthers },
    $owner: {
      ...shown<Sport>('SPORT_PAGES.KEPT_BY', ({ record }) => record?.enterprise.enterprise_name),
      in: ['edit'],
      when: isOthers,
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION', locked: isOthers },
    'sport_image.file_path': { label: 'ENTERPRISES.PICTURE', locked: isOthers },
    $enterprises: listBlock(sportEnterprises, { in: ['edit'] }),
  },
  actions: {
    EDIT: {},
    SPORT_MANAGER_EDIT: { right: ['SPORTS_MANAGER', 'EDIT'], go: managerPath },
    VIEW: {},
  },
  list: {
    columns: [name, description, actions()],
    lines: ['display_name', 'description'],
    picture: sportPicture,
    links: ['display_name'],
    empty: 'SPORT_PAGES.NO_SPORTS',
    // Those who can't take a sport up have no use for the whole catalogue.
    query: ({ can }) => (can('EDIT') ? [] : [['played', true]]),
  },
  create: {},
  edit: {
    track: 'TEAM_EDIT',
    title: ({ display_name }) => display_name,
    buttons: [{ label: 'COMMON_BUTTONS.BUTTON_SUBMIT', when: (context) => !isOthers(context) }],
  },
  view: {},
});

/** The same sports, leading to what the enterprise sets for each. */
export const managedSports = mount(sports, {
  page: 'SPORTS_MANAGER',
  rightsPage: 'SPORTS',
  title: 'COMMON_PAGE_TITLES.SPORTS_MANAGER',
  base: '/sports/sportsmanager',
  paths: {
    list: '/sports/sportsmanager/list',
    create: '/sports/sports/create',
    edit: '/sports/sports/:id/edit',
  },
  view: undefined,
  actions: {
    // The row is the shared sport; what is switched is whether this enterprise plays it.
    CHECKBOX: {
      right: ['SPORTS_MANAGER', 'EDIT'],
      // The new state is the opposite of the row's flag, while the record to change is looked up
      // by enterprise and sport. A row showing true sends is_enabled false to the manager found;
      // if none is found, one is created with no top players. The collection is injected first,
      // since inject no longer works after the await.
      async send({ _id, is_enabled }, { enterprise }) {
        const managers = inject(Collections).of(sportsManager);
        const query = [
          ['enterprise.enterprise_id', enterprise.enterprise_id],
          ['sport_id', _id],
        ] as const;
        // An enterprise is expected to have one record for each sport, so the first row is taken;
        // an empty reply leaves manager undefined and leads to the create.
        const [manager] = (await managers.list(query, true)).rows;
        return manager
          ? managers.patch(manager._id, { is_enabled: !is_enabled, enterprise })
          : managers.create({ enterprise, sport_id: _id, top_players: [] });
      },
      logAs: 'changeStatus',
    },
    EDIT: { table: { go: ({ _id }) => `/sports/sportsmanager/${_id}/managesports` } },
    SPORT_MANAGER_EDIT: { only: 'sheet', right: 'EDIT', go: managerPath },
    VIEW: { go: ({ _id }) => `/sports/sportsmanager/${_id}/view` },
  },
  list: {
    title: () => 'COMMON_PAGE_TITLES.SPORTS_MANAGER',
    columns: [name, description, fixed(enabled), actions()],
    links: [],
  },
});
