import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { GUEST_ROLE } from '../../../domain/admin/users/roles.ts';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { endAfter, upToGrid, wholeMinute } from '../../../domain/dates/time-window.ts';
import { treasureHunt, type TreasureHunt } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { huntStatus } from '../../../domain/engagement/treasure-hunts/hunt-status.ts';
import { END_BEFORE_START } from '../../../domain/records/period-rules.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import { fullName } from '../../../domain/records/person.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { timeWindow } from '../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { FormDialogs } from '../../framework/forms/form-dialogs.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { kind, type PageContext } from '../../framework/kinds/kind.ts';
import { stateCell } from '../../framework/table/record-state.ts';
import { endsAtOnce } from '../consultations/consultation-fields.ts';
import { translationTable } from './translation-table.ts';
import { TreasureHuntService } from './treasure-hunt-service.ts';

type Context = FormContext<TreasureHunt>;

const DAY_MINUTES = 24 * 60;

const statusNow = (hunt: TreasureHunt) => huntStatus(hunt, new Date());
const statusKey = (hunt: TreasureHunt) => `TREASURE_HUNTS.STATUS_${statusNow(hunt)}`;

function inOwnZone(instant: string): string {
  const dates = inject(DatesService);
  return `${dates.dbTimezoneFormatWithHours(instant)} ${dates.getLoginUserTimeZoneDateFormat().timeZoneCode}`.trim();
}

/** The latitude and longitude of the facility that was chosen. */
export const pointOf = <T>({ chosen }: FormContext<T>) =>
  chosen<Facility>('facility' as never)?.address?.geo_coordinates ?? [];

const hasFacility = ({ values }: Context) => !!values.facility;
const floorFile = (label: string, nameId: string): KindField<TreasureHunt> => ({
  label,
  nameId,
  accept: ['json'],
  // Hidden too, so that switching the plan off removes its files.
  send: true,
  when: ({ values }) => !!values.is_floor_plan_available,
});

/** Clues can be added only before the start, so a hunt that starts at once would stay as it is. */
const startsAtOnce = ({ values }: Context) =>
  values.start_datetime && new Date(values.start_datetime) <= new Date() ? 'TREASURE_HUNTS.STARTS_AT_ONCE' : undefined;

async function play({ _id }: TreasureHunt, { role }: PageContext<TreasureHunt>): Promise<void> {
  const router = inject(Router);
  if (role === GUEST_ROLE) {
    const answer = await inject(FormDialogs).ask<{ name: string }>({
      title: 'TREASURE_HUNTS.GUEST_TITLE',
      text: 'TREASURE_HUNTS.GUEST_TEXT',
      layout: [{ name: 'name', label: 'NEW_VARIABLES.NAME', control: 'text', max: 80 }],
      submit: {
        rules: [
          ({ values }) => (values.name?.trim() ? undefined : 'COMMON_VALIDATION_MESSAGES.VALID_PLEASE_ENTER_NAME'),
        ],
      },
    });
    if (!answer) return;
    LocalStorageUtils.storeValue(storageKeysEnum.USER_NAME, answer.name!.trim());
  }
  await router.navigate(['/treasurehunts/treasurehuntplay'], { queryParams: { treasure_hunt_id: _id } });
}

export const treasureHunts = kind(treasureHunt, {
  title: 'TREASURE_HUNTS.HUNTS',
  recordTitle: 'TREASURE_HUNTS.HUNT',
  base: '/treasurehunts/treasurehunts',
  paths: { list: '/treasurehunts/treasurehunts/list' },
  module: 'treasurehunts',
  fields: {
    name: { label: 'NEW_VARIABLES.TREASURE_HUNT_NAME' },
    display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    organizer: { label: 'COMMON_FIELDS.ORGANIZER' },
    $status: {
      ...shown<TreasureHunt>('COMMON_FIELDS.STATUS', ({ record }) => record && statusKey(record)),
      in: ['view'],
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    ...timeWindow<TreasureHunt>({
      start: 'start_datetime',
      end: 'end_datetime',
      zone: true,
      length: DAY_MINUTES,
      fault: END_BEFORE_START,
    }),
    leaderboard_user_count: { label: 'TREASURE_HUNTS.LEADERBOARD_SIZE' },
    initial_clue_id: {
      label: 'TREASURE_HUNTS.INITIAL_CLUE',
      in: ['edit', 'view'],
      query: ({ record }) => [['treasure_hunt_id._id', record!._id]],
    },
    image_path: {
      label: 'TREASURE_HUNTS.WELCOME_PICTURE',
      frame: 'free',
      nameId: 'profileimg',
      when: ({ mode, variant, values }) => (mode !== 'view' && !variant) || !!values.image_name,
    },
    ...inSection<TreasureHunt>('TREASURE_HUNTS.PLACE', {
      facility: {
        label: 'COMMON_PAGE_TITLES.FACILITY',
        changed: (context) => ({ latitude: pointOf(context)[0] ?? null, longitude: pointOf(context)[1] ?? null }),
      },
      latitude: { label: 'NEW_VARIABLES.LATITUDE', when: hasFacility },
      longitude: { label: 'NEW_VARIABLES.LONGITUDE', when: hasFacility },
      radius_meters: { label: 'TREASURE_HUNTS.RADIUS', when: hasFacility },
      ...addressFields<TreasureHunt>('address', { fields: { 'address.address_line2': { in: [] } } }),
      is_floor_plan_available: {
        label: 'TREASURE_HUNTS.HAS_FLOOR_PLAN',
        wide: true,
        clears: ['meta_data_file_path', 'nav_path_file_path', 'boundaries_file_path'],
      },
      meta_data_file_path: floorFile('FACILITIES.FLOOR_META_DATA', 'importFile'),
      nav_path_file_path: floorFile('FACILITIES.NAVIGATION_PATH_JSON', 'importFile1'),
      boundaries_file_path: floorFile('FACILITIES.PATH_BOUNDARIES_JSON', 'importFile2'),
    }),
    language_translations: translationTable('treasure_hunt_display_name'),
  },
  actions: {
    LUMORABOARD: {
      label: 'TREASURE_HUNTS.PLAY',
      right: 'VIEW',
      when: (hunt, { now }) => huntStatus(hunt, now) !== 'YET_TO_START',
      run: play,
      view: { primary: (hunt, { now }) => huntStatus(hunt, now) === 'IN_PROGRESS' },
    },
    VIEW: {},
    EDIT: {},
    SETTING: {
      right: ['TREASURE_HUNT_CLUES', 'VIEW'],
      go: (hunt, { now }) => `/treasurehunts/${hunt._id}/treasurehuntclues/list?status=${huntStatus(hunt, now)}`,
    },
    EXTEND: {
      right: true,
      action: 'extend',
      go: (hunt, { pathTo }) => pathTo('extend', hunt),
      view: true,
    },
  },
  list: {
    columns: 'getTreasureHuntColumnHeaders',
    rowPage: listPageNamesEnum.TREASURE_HUNTS,
    fetch: ({ enterprise }, force) => inject(TreasureHuntService).getTreasureHuntList(enterprise.enterprise_id, force),
    cells: {
      'organizer.f_name': ({ organizer }) => fullName(organizer),
      startDateTime_zone: ({ start_datetime }) => inOwnZone(start_datetime),
      endDateTime_zone: ({ end_datetime }) => inOwnZone(end_datetime),
      status: (hunt) => stateCell(inject(TranslateService).instant(statusKey(hunt)) as string, statusNow(hunt)),
    },
    sortAs: { startDateTime_zone: 'start_datetime', endDateTime_zone: 'end_datetime' },
    links: ['display_name'],
    lines: ['display_name', ['start_datetime', 'end_datetime'], ['status', 'facility.facility_name']],
    picture: ({ image_path, image_name }) => image_name && `${image_path}/${image_name}`,
    empty: 'TREASURE_HUNTS.NO_HUNTS',
  },
  create: {
    start: () => {
      const start_datetime = upToGrid(endAfter(new Date(), DAY_MINUTES), 60)!;
      return { start_datetime, end_datetime: endAfter(start_datetime, DAY_MINUTES), leaderboard_user_count: 10 };
    },
    confirm: startsAtOnce,
  },
  edit: { confirm: startsAtOnce },
  view: {},
  variants: {
    extend: {
      saves: 'edit',
      label: 'COMMON_BUTTONS.BUTTON_EXTEND',
      right: 'VIEW',
      action: 'extend',
      reads: true,
      fields: {
        $zone: {
          changed: ({ values }) =>
            values['$zone'] ? { end_datetime: endAfter(wholeMinute(new Date()), DAY_MINUTES) } : undefined,
        },
        end_datetime: {},
      },
      cancelLabel: 'COMMON_BUTTONS.BUTTON_CLOSE',
      confirm: endsAtOnce,
      buttons: [{ label: 'COMMON_BUTTONS.BUTTON_EXTEND' }],
    },
  },
});
