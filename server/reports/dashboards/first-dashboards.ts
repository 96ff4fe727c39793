/*
 * Seeds four sample dashboards, three for enterprise 1 and one for enterprise 3. Each layout is a
 * list of sample widget names with their place on the wide grid. For each layout addDashboard
 * first stores one widget definition per name, then builds placements from the new ids, and last
 * stores the dashboard with one group per device type. The positions function keeps the wide
 * layout or restacks it for narrow devices.
 */
import { event } from '../../../domain/events/event.ts';
import { dashboard, type GridPosition } from '../../../domain/reports/dashboards/dashboard.ts';
import { widgetDefinition } from '../../../domain/reports/dashboards/widget-definition.ts';
import {
  placedParameters,
  withParameterValue,
  type WidgetParameter,
} from '../../../domain/reports/parameter-values.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';
import { SAMPLE_WIDGETS, type SampleName, type SampleWidget } from './sample-widgets.ts';

/**
 * The order carries over to the stored groups, and namedBoard falls back on the first group when
 * no group fits the device asked for.
 */
const DEVICES = ['BIG_SCREEN', 'WEB', 'TAB', 'MOBILE'];
/**
 * Widgets are three columns wide here, so TAB has two stacks and MOBILE one. Devices that are
 * missing from this table keep the ten-column layout.
 */
const NARROW_COLUMNS: Readonly<Record<string, number>> = { TAB: 6, MOBILE: 3 };

/** On ten columns. */
type Placed = readonly [name: SampleName, x: number, y: number, cols: number, rows: number];

/**
 * Names are matched to slots by place, so nine are needed, in this order: four across the top (3 +
 * 2 + 2 + 3 columns), two large ones below, and three in the last row.
 */
const overview = (...names: SampleName[]): Placed[] =>
  (
    [
      [0, 0, 3, 1],
      [3, 0, 2, 1],
      [5, 0, 2, 1],
      [7, 0, 3, 1],
      [0, 1, 6, 3],
      [6, 1, 4, 3],
      [0, 4, 3, 2],
      [3, 4, 4, 2],
      [7, 4, 3, 2],
    ] as const
  ).map((position, place) => [names[place]!, ...position]);

const SCHOOL = overview(
  'Groups',
  'Upcoming events',
  'Posts',
  'Donations',
  'Events by month',
  'Reservations by status',
  'Most active writers',
  'Next events',
  'Donations by project',
);
const COMPANY = overview(
  'Projects',
  'Clients',
  'Hours logged',
  'Billable hours',
  'Hours by project',
  'Projects by status',
  'Hours by department',
  'Next events',
  'Largest budgets',
);
const CAMPUS: Placed[] = [
  ['Rooms and grounds', 0, 0, 6, 6],
  ['Facilities', 6, 0, 2, 1],
  ['Reservations', 8, 0, 2, 1],
  ['Facilities by type', 6, 1, 4, 5],
];
/**
 * The order of the entries matters as well as their coordinates, because narrow devices ignore x
 * and y and stack the widgets as listed.
 */
const MATCH_DAY: Placed[] = [
  ['Stars', 0, 0, 3, 2],
  ['Your whistles', 0, 2, 3, 1],
  ['Cheers', 3, 0, 4, 2],
  ['Fan metric', 7, 0, 3, 2],
  ['Fans', 3, 2, 7, 4],
  ['Our sponsors', 0, 3, 3, 2],
  ['Tell your friends', 0, 5, 3, 1],
];

/** Narrow devices take the widgets in their order, each in the shortest of their columns. */
function positions(placed: readonly Placed[], device: string): GridPosition[] {
  // One running height per stack. For MATCH_DAY on TAB, Stars goes to stack 0 at row 0, Your
  // whistles to stack 1 at row 0, and Cheers to stack 1 at row 1, as that stack is 1 high and the
  // other 2. In the end both stacks are 7 high.
  const heights = Array.from({ length: (NARROW_COLUMNS[device] ?? 0) / 3 }, () => 0);
  return placed.map(([, x, y, cols, rows]) => {
    if (!heights.length) return { x, y, cols, rows };
    const top = Math.min(...heights);
    // On a tie indexOf finds the leftmost stack.
    const column = heights.indexOf(top);
    heights[column] = top + rows;
    return { x: column * 3, y: top, cols: 3, rows };
  });
}

/**
 * Builds the single parameter that a sample widget may take, which is why the sequence is fixed at
 * 1. Only 'since' brings a default; the value for 'event' comes from the match given to
 * addDashboard.
 */
function parameterOf(name: 'since' | 'event', { lookup, daysFromNow }: SeedWork): WidgetParameter {
  const common = { parameter_name: name, param_display_sequence: 1, param_enabled: true, param_mandatory: false };
  const day = daysFromNow(-365).slice(0, 10);
  return name === 'since'
    ? {
        ...common,
        parameter_display_name: 'Since',
        parameter_description: 'Earlier events are left out.',
        parameter_type: lookup('WIDGET_PARAMETER_TYPES', 'DATE'),
        default_value: day,
        default_value_to_display: day,
      }
    : {
        ...common,
        parameter_display_name: 'Event',
        parameter_description: 'Cheers and whistles are counted for it.',
        parameter_type: lookup('WIDGET_PARAMETER_TYPES', 'LIST'),
        param_data_source_table: {
          table_name: 'liveevents',
          page_name: 'LIVE_EVENTS',
          page_display_name: 'Live events',
        },
        param_data_source_column: '_id',
        param_data_source_display_column: 'event_name',
      };
}

/**
 * A match, when given, is set as the value of every parameter on the board. It therefore suits
 * only layouts whose widgets all take 'event', as those of MATCH_DAY do.
 */
async function addDashboard(
  seeding: SeedWork,
  enterpriseId: number,
  [dashboard_name, description]: readonly [string, string],
  placed: readonly Placed[],
  match?: { _id: number; event_name: string },
): Promise<void> {
  const { add, addAll, lookup, work } = seeding;
  const common = { enterprise: seeding.enterprise(enterpriseId), is_enabled: true };
  const types = DEVICES.map((name) => lookup('WIDGET_TYPES', name));
  // The definitions go in first because the placements below need their ids. Results are paired
  // with the layout by index, so they have to stay in the order of placed.
  const definitions = await addAll(
    widgetDefinition,
    placed.map(([widget_name]) => {
      // The annotation widens the entry to SampleWidget; the exact types of SAMPLE_WIDGETS have no
      // takes on the widgets without a parameter.
      const { description, theme, html, query, takes }: SampleWidget = SAMPLE_WIDGETS[widget_name];
      // The query is stored as text. A widget that takes 'since' gets the line "const
      // dynamicParams = ['since'];" ahead of its JSON, and one without a parameter gets the JSON
      // alone.
      return {
        ...common,
        widget_name,
        description,
        widget_theme: lookup('UI_THEMES', theme),
        widget_query: `${takes ? `const dynamicParams = ['${takes}'];\n` : ''}${JSON.stringify(query, null, 2)}`,
        widget_html: types.map((device_type) => ({ device_type, widget_html: html })),
        widget_params: takes ? [parameterOf(takes, seeding)] : [],
      };
    }),
  );
  const stamps = { createdAt: work.now.toISOString(), updatedAt: work.now.toISOString() };
  const entries = definitions.map((one) => ({
    widget_id: one._id,
    widget_name: one.widget_name,
    widget_description: one.description,
    widget_enabled: true,
    widget_params: placedParameters(one.widget_params, work.now).map((parameter) =>
      match ? withParameterValue(parameter, String(match._id), match.event_name) : parameter,
    ),
    ...stamps,
  }));
  // Each device gets its own copy of the same entries, differing only in position.
  const widgets = types.map((device_type) => ({
    device_type,
    widgets: positions(placed, device_type.lookup_name).map((position, place) => ({ ...entries[place]!, ...position })),
  }));
  await add(dashboard, { ...common, dashboard_name, description, dashboard_type: types, widgets });
}

export default seed('dashboards', 90, async (seeding) => {
  const { work } = seeding;
  const ofRidge = { path: 'enterprise.enterprise_id', is: 1 };
  const matches = { all: [ofRidge, { path: 'tournament.tournament_name', contains: '' }] };
  const begun = { all: [matches, { path: 'start_datetime', to: work.now.toISOString() }] };
  // Sorted by start, latest first, this is the event of enterprise 1 that began most recently. If
  // none has begun, match is undefined and the parameters stay as placedParameters left them.
  const [match] = await work.records.find(event, begun, { sort: 'start_datetime$-1', limit: 1 });

  await addDashboard(
    seeding,
    1,
    ['School at a glance', 'Groups, events and giving, for the screen in the entrance hall.'],
    SCHOOL,
  );
  await addDashboard(seeding, 1, ['Around the campus', 'What is where, for the front desk.'], CAMPUS);
  await addDashboard(seeding, 1, ['Match day', 'Cheer for the stars and see who leads the fans.'], MATCH_DAY, match);
  await addDashboard(seeding, 3, ['Work at a glance', 'Projects, hours and budgets, for the Monday meeting.'], COMPANY);
});
