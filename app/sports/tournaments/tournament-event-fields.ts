import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { minutesBetween } from '../../../domain/dates/time-window.ts';
import { offsetMinutes, offsetText } from '../../../domain/dates/utc-offset.ts';
import { facility, type Facility } from '../../../domain/facilities/sites/facility.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { Collections } from '../../core/rest/collections.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { timeWindow, zoneName } from '../../framework/field-groups/time-window.ts';
import type { Changes, FormContext } from '../../framework/forms/form-context.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { SportNames } from '../../social/index.ts';
import { socialScripts } from '../teams/social-script-fields.ts';
import { statusText } from './status-text.ts';
import { TournamentEventsService } from './tournament-events-service.ts';

type Context = FormContext<TournamentEvent>;
type Zone = LookupRef & { readonly description?: string };

async function getTimeZone({ enterprise }: Context) {
  const zones = await inject(ConfigurationService).lookupOptions('TIME_ZONES', '', enterprise.enterprise_id);
  return zones.map((zone) => ({ ...zone, NAME: zoneName(zone.NAME, zone.description) }));
}

function ownZone() {
  const own = inject(DatesService).getLoginUserTimeZoneDateFormat();
  const [lookup_id, lookup_name, description] = [Number(own.timeZoneID), own.timeZoneCode, own.timeZoneDescription];
  return lookup_id ? { lookup_id, lookup_name, description } : undefined;
}

const inZone = { zone: ({ chosen }: Context) => chosen<{ description?: string }>('time_zone')?.description };

/** A view shows times in the reader's zone. This is the start in the match's own, where that is another. */
function localStart({ record }: Context): string | undefined {
  const dates = inject(DatesService);
  const offset = offsetText(record?.time_zone?.description);
  if (!record || !offset || offsetMinutes(offset) === dates.ownOffset()) return undefined;
  return `${dates.convertToUserTimeZone(record.start_datetime, offset)} ${record.time_zone!.lookup_name}`;
}

/** The match takes the facility's address with it. A stored match asks first, and keeps the facility that it had. */
async function changefacility({ values, mode }: Context): Promise<Changes<TournamentEvent>> {
  const $keptFacility = values.facility ?? null;
  if (!$keptFacility) return { $keptFacility };
  const dialogs = inject(Dialogs);
  const { address = {} } = await inject(Collections).of(facility).get($keptFacility.facility_id);
  if (mode === 'edit' && !(await dialogs.confirm('COMMON_CONFIRM_MESSAGES.CONFIRM_CHANGE')))
    return { facility: values['$keptFacility'] ?? null };
  const { address_line1, city, country, state, ZIP } = address;
  return { $keptFacility, ...((address_line1 || city) && { address: { address_line1, city, country, state, ZIP } }) };
}

/** The server's refusal of this has no text of its own on the create form. */
function longerThanAllowed({ chosen, values, mode }: Context) {
  const hours = chosen<Facility>('facility')?.settings?.max_reservation_window_in_hrs;
  const minutes = minutesBetween(values.start_datetime, values.end_datetime) ?? 0;
  if (mode !== 'create' || !hours || minutes <= hours * 60) return undefined;
  return (inject(TranslateService).instant('VALIDATION_MESSAGES.2024', { ARD: hours }) as string).replace(
    '&&ARD&&',
    String(hours),
  );
}

const filled = (name: 'facility' | 'description') => (context: Context) =>
  context.mode !== 'view' || !!context.values[name];

const period = (label: string) => ({ label, control: 'duration', inputs: { captioned: true } }) as const;

export const matchFields: KindLayout<TournamentEvent> = {
  tournament: {
    label: 'COMMON_PAGE_TITLES.TOURNAMENT',
    control: 'select',
    options: ({ enterprise }) =>
      inject(TournamentEventsService).getTournamentList('TOURNAMENT', enterprise.enterprise_id),
    pick: 0,
    fixed: ['edit'],
  },
  iot_event_name: { label: 'COMMON_PAGE_TITLES.EVENT' },
  sport_id: {
    label: 'COMMON_PAGE_TITLES.SPORT',
    in: ['create'],
    control: 'select',
    query: () => [['played', true]],
    missing: 'SPORT_PAGES.NONE_PLAYED',
  },
  $sport: {
    ...shown<TournamentEvent>('COMMON_PAGE_TITLES.SPORT', ({ record }) =>
      inject(SportNames).of(record?.sport_id?.display_name),
    ),
    in: ['edit', 'view'],
  },
  $status: {
    ...shown<TournamentEvent>('COMMON_FIELDS.STATUS', ({ record }) => {
      const state = inject(TranslateService).instant(
        record?.is_enabled ? 'RECORDS.ACTIVE' : 'LISTS.INACTIVE',
      ) as string;
      return `${statusText(record?.statusDisplay)} · ${state}`;
    }),
    in: ['view'],
  },
  description: { label: 'COMMON_FIELDS.DESCRIPTION', when: filled('description') },
  event_image_path: { label: 'ENTERPRISES.PICTURE', in: ['create', 'edit'], frame: 'free' },
  ...inSection<TournamentEvent>('EVENTS.WHEN', {
    time_zone: {
      label: 'PREFERENCES.TIMEZONE',
      in: ['create', 'edit'],
      control: 'search',
      options: getTimeZone,
      nameOf: ({ lookup_name, description }: Zone) => zoneName(lookup_name, description),
      derive: ownZone,
      dependsOn: [],
      locked: false,
    },
    ...timeWindow<TournamentEvent>({
      start: 'start_datetime',
      end: 'end_datetime',
      // Not shown: it lets the end follow the start.
      duration: { name: '$duration' },
      fields: { start_datetime: inZone, end_datetime: inZone, $duration: { in: [] } },
    }),
    $localStart: {
      ...shown<TournamentEvent>('TOURNAMENTS.LOCAL_START', localStart),
      in: ['view'],
      when: (context) => !!localStart(context),
    },
  }),
  ...inSection<TournamentEvent>('EVENTS.WHERE', {
    facility: {
      label: 'COMMON_PAGE_TITLES.FACILITY',
      picksOnly: true,
      query: () => [['settings.is_events_enabled', true]],
      when: filled('facility'),
      changed: changefacility,
      check: longerThanAllowed,
    },
    'address.venue': { label: 'COMMON_ADDRESS_BLOCK.VENUE', when: ({ values }) => !values.facility },
    $holder: {
      label: 'COMMON_PAGE_TITLES.FACILITY',
      control: () => import('./facility-notice.component.ts').then((file) => file.FacilityNoticeComponent),
      in: ['create', 'edit'],
      wide: true,
      when: ({ values }) => !!values['$holder'],
      dependsOn: ['facility', 'start_datetime', 'end_datetime'],
      derive: ({ values: { facility: place, start_datetime: from, end_datetime: to }, record }) =>
        place && from && to && from < to
          ? inject(TournamentEventsService).eventHolding(place.facility_id, from, to, record?._id)
          : null,
    },
    ...addressFields<TournamentEvent>('address', { fields: { 'address.address_line2': { in: [] } } }),
  }),
  ...inSection<TournamentEvent>('NEW_VARIABLES.TICKET_CONFIGURATION', {
    'ticket_configuration.max_ticket_limit': { label: 'NEW_VARIABLES.MAX_TICKET_LIMIT' },
    'ticket_configuration.allow_ticket_transfer': { label: 'TOURNAMENTS.ALLOW_TICKET_TRANSFER' },
  }),
  ...inSection<TournamentEvent>('TOURNAMENTS.TICKET_PERIODS', {
    'ticket_configuration.prior_registration_period': period('NEW_VARIABLES.PRIOR_REGISTRATION_PERIOD'),
    'ticket_configuration.ticket_cancellation_period': period('NEW_VARIABLES.TICKET_CANCELLATION_PERIOD'),
  }),
  attributes: attributesPart('TOURNAMENT_EVENTS', 'eventAttributes', 'newEventAttributes'),
  social_medias: socialScripts({ lowerCase: true }),
};
