import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import {
  treasureHuntClue,
  type TreasureHuntClue,
} from '../../../domain/engagement/treasure-hunts/treasure-hunt-clue.ts';
import { LATITUDES, LONGITUDES, treasureHunt } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { Collections } from '../../core/rest/collections.ts';
import { actions, enterprise, figure, fixed, text } from '../../framework/columns/column.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import { translationTable } from './translation-table.ts';
import { pointOf } from './treasure-hunts.ts';

type Context = FormContext<TreasureHuntClue>;

const isAhead = (clue?: TreasureHuntClue) => clue?.status === 'YET_TO_START';

const isFoundByPosition = ({ values }: Context) => !!values.is_gps_enabled;

const degrees = (
  label: string,
  place: 0 | 1,
  bounds: typeof LATITUDES | typeof LONGITUDES,
): KindField<TreasureHuntClue> => ({
  label,
  control: 'number',
  required: true,
  when: isFoundByPosition,
  ...bounds,
  locked: false,
  dependsOn: [],
  derive: ({ record }) => record?.visibility?.geo_coordinates?.[place],
  send: false,
});

const form = {
  body: (context: Context) => {
    const { $latitude, $longitude, visibility } = context.values;
    return isFoundByPosition(context)
      ? { visibility: { ...visibility, geo_coordinates: [$latitude, $longitude] } }
      : {};
  },
};

export const treasureHuntClues = kind(treasureHuntClue, {
  title: 'COMMON_PAGE_TITLES.TREASURE_HUNT_CLUES',
  recordTitle: 'COMMON_PAGE_TITLES.TREASURE_HUNT_CLUE',
  base: '/treasurehunts/:parentId/treasurehuntclues',
  paths: { list: '/treasurehunts/:parentId/treasurehuntclues/list', edit: '/treasurehunts/treasurehuntclues/:id/edit' },
  module: 'treasurehuntclues',
  parent: under(treasureHunt, {
    key: 'treasure_hunt_id._id',
    values: ({ _id, display_name }) => ({ treasure_hunt_id: { _id, display_name } }),
  }),
  fields: {
    treasure_hunt_id: { label: 'NEW_VARIABLES.TREASURE_HUNT_NAME', locked: true, send: true },
    name: { label: 'NEW_VARIABLES.CLUE_NAME' },
    display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    next_clue_id: {
      label: 'NEW_VARIABLES.NEXT_CLUE',
      in: ['edit', 'view'],
      locked: ({ record }) => !isAhead(record),
      query: ({ record }) => [['except', record!._id]],
    },
    title: { label: 'TREASURE_HUNTS.RIDDLE', control: 'textarea' },
    description: { label: 'TREASURE_HUNTS.HINT_TEXT' },
    hint_countdown_seconds: { label: 'TREASURE_HUNTS.HINT_COUNTDOWN' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['view'] },
    image_path: {
      label: 'TREASURE_HUNTS.PICTURE',
      frame: 'free',
      when: ({ mode, values }) => mode !== 'view' || !!values.image_name,
    },
    ...inSection<TreasureHuntClue>('TREASURE_HUNTS.CHECKS', {
      is_gps_enabled: { label: 'TREASURE_HUNTS.BY_POSITION' },
      is_text_enabled: { label: 'TREASURE_HUNTS.BY_KEY' },
      clue_key: { label: 'NEW_VARIABLES.KEY', when: ({ values }) => !!values.is_text_enabled },
    }),
    ...inSection<TreasureHuntClue>('TREASURE_HUNTS.PLACE', {
      facility: {
        label: 'COMMON_PAGE_TITLES.FACILITY',
        changed(context) {
          const [$latitude, $longitude] = pointOf(context);
          return $latitude === undefined ? undefined : { $latitude, $longitude };
        },
      },
      $latitude: degrees('NEW_VARIABLES.LATITUDE', 0, LATITUDES),
      $longitude: degrees('NEW_VARIABLES.LONGITUDE', 1, LONGITUDES),
      'visibility.radius_meters': { label: 'TREASURE_HUNTS.RADIUS', when: isFoundByPosition },
    }),
    language_translations: translationTable('clue_display_name'),
  },
  actions: {
    EDIT: { sheet: { when: isAhead } },
    VIEW: {},
    CHECKBOX: {
      toast: (clue) => `COMMON_TOAST_MESSAGES.TOAST_RECORD_IS_${clue.is_enabled ? 'DISABLED' : 'ENABLED'}`,
      sheet: { label: (clue) => `COMMON_BUTTONS.BUTTON_${clue.is_enabled ? 'DISABLE' : 'ENABLE'}` },
    },
    DELETE: { declined: 'reload' },
  },
  list: {
    columns: [
      enterprise,
      text('treasure_hunt_id.display_name', 'NEW_VARIABLES.TREASURE_HUNT_NAME'),
      figure('step', 'TREASURE_HUNTS.STEP'),
      text('display_name', 'NEW_VARIABLES.CLUE_NAME'),
      fixed(text('next_clue_id.display_name', 'NEW_VARIABLES.NEXT_CLUE')),
      actions(),
    ],
    rowPage: listPageNamesEnum.TREASURE_HUNTS_CLUES,
    async fetch({ enterprise, parentQuery }, force) {
      const query = [['enterprise.enterprise_id', enterprise.enterprise_id] as const, ...parentQuery];
      const { rows } = await inject(Collections).of(treasureHuntClue).list(query, force);
      return rows.toSorted((a, b) => (a.step ?? rows.length + 1) - (b.step ?? rows.length + 1));
    },
    cells: {
      step: ({ step }) =>
        inject(TranslateService).instant(`TREASURE_HUNTS.${step ? 'STEP_NUMBER' : 'NOT_REACHED'}`, { step }) as string,
    },
    links: ['display_name'],
    lines: ['display_name', ['step', 'facility.facility_name'], 'title'],
    empty: 'TREASURE_HUNTS.NO_CLUES',
  },
  create: {
    start: () => ({ 'visibility.radius_meters': 20, hint_countdown_seconds: 60 }),
    ...form,
  },
  edit: form,
  view: {},
});
