/*
 * Supplies the texts, themes, html and queries of the sample widgets, keyed by the name under
 * which a layout refers to them. Small builders cover the repeated shapes: one figure, grouped
 * rows, rows per month, and widgets of a live event. When first-dashboards.ts seeds a layout it
 * looks each name up here, turns the query into JSON text and makes a parameter from takes. A
 * query that mentions $since or $event therefore needs takes to hold the same name.
 */
import { LIVE_MARKERS, RESULT_MARKERS } from '../../../domain/reports/dashboards/widget-markers.ts';

export interface SampleWidget {
  readonly description: string;
  /**
   * Looked up by name among UI_THEMES when the definition is seeded, so it has to be one of those
   * codes.
   */
  readonly theme: string;
  /**
   * Stored unchanged for every device type.
   */
  readonly html: string;
  /**
   * Written out with JSON.stringify, so it may hold only what JSON can carry.
   */
  readonly query: object;
  /** Its one parameter. */
  readonly takes?: 'since' | 'event';
}

const count = { count: true };
/** Events that were not called off. */
const TO_COME = { start_datetime: { time: 'future' }, is_canceled: { not: true } };
const { bar, map, pie, table, top } = RESULT_MARKERS;

/**
 * Without a group the query has a single column, value. Only the unit is filled in here; {{value}}
 * stays in the html as a marker with the same name as that column, so the two must be renamed
 * together.
 */
const figure = (
  description: string,
  theme: string,
  tablename: string,
  match: object,
  unit: string,
  value: object = count,
) => ({
  description,
  theme,
  html: `<p class="figure">{{value}} <span class="unit">${unit}</span></p>`,
  query: { tablename, match, columns: { value } },
});

/**
 * Groups by name and puts the largest value first, with ties in order of name. What is in more
 * comes last and replaces these defaults: { limit: 4 } turns 6 rows into 4 and keeps the sort,
 * while a match is simply added.
 */
const by = (tablename: string, name: unknown, value: object = count, more: object = {}) => ({
  tablename,
  columns: { name, value },
  group: ['name'],
  sort: ['-value', 'name'],
  limit: 6,
  ...more,
});
/**
 * Sorts by month instead of by size, so that the bars follow time. The sort runs upwards, so
 * beyond 24 months it is the latest ones that fall away. The seeded since lies 365 days back, and
 * events still to come are counted as well.
 */
const monthly = (tablename: string, date: string, value: object = count, match: object = {}) =>
  by(tablename, { month: date }, value, { match, sort: ['name'], limit: 24 });

/**
 * The $event in the match is filled from the parameter named in takes. When widgetResult finds
 * that the html is of a live kind it answers with no rows and does not run this query, but the
 * definition still carries one, as checkQuery looks at it on each write.
 */
const live = (description: string, theme: string, html: string): SampleWidget => ({
  description,
  theme,
  html,
  query: { tablename: 'wellnesstrx', match: { 'object.iot_event.iot_event_id': '$event' }, columns: { value: count } },
  takes: 'event',
});

/** By name. */
export const SAMPLE_WIDGETS = {
  Groups: figure('Classes, teams and clubs.', 'BLUE', 'groups', {}, 'classes and clubs'),
  'Upcoming events': figure('Events that are yet to start.', 'VERDIGRIS', 'events', TO_COME, 'planned'),
  Posts: figure('Posts of the last 30 days.', 'PURPLE_HEART', 'posts', { createdAt: { days: [-30, 0] } }, 'in 30 days'),
  Donations: figure('Gifts to all donation projects.', 'LIGHT_BROWN', 'donations', {}, 'gifts'),
  Projects: figure('All work projects.', 'BLUE', 'workprojects', {}, 'on the books'),
  Clients: figure('All clients.', 'VERDIGRIS', 'clients', {}, 'in all'),
  'Hours logged': figure('Hours in all effort logs.', 'PURPLE_HEART', 'workeffortlogs', {}, 'hours', {
    sum: 'project_hours_tot',
  }),
  'Billable hours': figure('Hours that clients pay for.', 'LIGHT_BROWN', 'workeffortlogs', {}, 'hours', {
    sum: 'project_hours_b',
  }),
  'Events by month': {
    description: 'How many events start in each month.',
    theme: 'BLUE',
    html: bar,
    query: monthly('events', 'start_datetime', count, { start_datetime: { from: '$since' } }),
    takes: 'since',
  },
  'Reservations by status': {
    description: 'Where the reservations of rooms and grounds stand.',
    theme: 'VERDIGRIS',
    html: pie,
    query: by('facilityreservations', 'reservation_status'),
  },
  'Most active writers': {
    description: 'Who has written the most posts.',
    theme: 'PURPLE_HEART',
    html: top,
    query: by('posts', 'created_by', count, { limit: 4 }),
  },
  'Next events': {
    description: 'The events that start next.',
    theme: 'DEFAULT',
    html: table,
    query: {
      tablename: 'events',
      match: TO_COME,
      columns: { Event: 'event_name', Day: { day: 'start_datetime' } },
      sort: ['Day'],
      limit: 4,
    },
  },
  'Donations by project': {
    description: 'What each donation project has received.',
    theme: 'LIGHT_BROWN',
    html: top,
    query: by(
      'donations',
      'donate_project',
      { sum: 'payment_gateway_details.TXNAMOUNT' },
      { match: { is_other_currency: false }, limit: 4 },
    ),
  },
  'Hours by project': {
    description: 'Where the hours of the last four weeks went.',
    theme: 'BLUE',
    html: bar,
    query: by(
      'workeffortlogs',
      'work_project',
      { sum: 'project_hours_tot' },
      { match: { effort_log_date: { days: [-28, 0] } } },
    ),
  },
  'Rooms and grounds': {
    description: 'Where the facilities lie.',
    theme: 'BURGANDY',
    html: map,
    query: { tablename: 'facilities', columns: { name: 'facility_name', position: 'address.geo_coordinates' } },
  },
  'Facilities by type': {
    description: 'What there is the most of.',
    theme: 'PURPLE_HEART',
    html: top,
    query: by('facilities', 'facility_type', count, { limit: 10 }),
  },
  Facilities: figure('All rooms, grounds and equipment.', 'VERDIGRIS', 'facilities', {}, 'places'),
  Reservations: figure('All reservations of facilities.', 'BLUE', 'facilityreservations', {}, 'made'),
  'Projects by status': {
    description: 'Where the projects stand.',
    theme: 'VERDIGRIS',
    html: pie,
    query: by('workprojects', 'current_status'),
  },
  'Hours by department': {
    description: 'Where the most hours were logged.',
    theme: 'PURPLE_HEART',
    html: top,
    query: by('workeffortlogs', 'department', { sum: 'project_hours_tot' }, { limit: 4 }),
  },
  'Largest budgets': {
    description: 'The projects with the largest budgets.',
    theme: 'LIGHT_BROWN',
    html: top,
    query: by('workprojects', 'project_name', { sum: 'budgeted_amount' }, { limit: 4 }),
  },
  Cheers: live('All cheers of the event, and the latest.', 'BURGANDY', LIVE_MARKERS.cheers),
  Stars: live('The stars, to cheer for.', 'LIGHT_BROWN', LIVE_MARKERS.stars),
  'Your whistles': live('Every 25th cheer earns a whistle.', 'VERDIGRIS', LIVE_MARKERS.whistle),
  Fans: live('The fans who cheer the most.', 'BLUE', LIVE_MARKERS.leaderboard),
  'Fan metric': live('Cheers of the last minute.', 'PURPLE_HEART', LIVE_MARKERS.lumora),
  'Our sponsors': live('The banners that run today.', 'DEFAULT', LIVE_MARKERS.ads),
  'Tell your friends': live('Shares the link to the board.', 'DEFAULT', LIVE_MARKERS.share),
} satisfies Record<string, SampleWidget>;

/**
 * The map uses satisfies and not a type annotation, so its exact keys survive. A layout that names
 * a widget missing from the map fails the type check.
 */
export type SampleName = keyof typeof SAMPLE_WIDGETS;
