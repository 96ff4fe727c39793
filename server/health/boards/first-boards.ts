/*
 * Seeds the Lumora and Vantro dashboards from tables of widgets. `addBoard` turns each table entry
 * into a stored widget definition and then adds one dashboard that refers to these by id, with a
 * group of placed widgets for each device. It takes the devices and the table as arguments, so
 * other seeds can build boards for other screens with it.
 */
import type { FigureKey } from '../../../domain/health/boards/board-messages.ts';
import type { ClickWidgetInfo } from '../../../domain/health/boards/board-widgets.ts';
import { dashboard, type GridPosition } from '../../../domain/reports/dashboards/dashboard.ts';
import { widgetDefinition } from '../../../domain/reports/dashboards/widget-definition.ts';
import { LIVE_MARKERS } from '../../../domain/reports/dashboards/widget-markers.ts';
import { placedParameters, type WidgetParameter } from '../../../domain/reports/parameter-values.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';

const DEVICES = ['WEB', 'TAB', 'MOBILE'] as const;
type Device = (typeof DEVICES)[number];

/**
 * [4, 0, 2, 1] covers columns 4 and 5 of row 0. The tables below use 10 columns on WEB, 6 on TAB
 * and 3 on MOBILE, and no two widgets overlap on a device.
 */
type Cells = readonly [x: number, y: number, cols: number, rows: number];

/**
 * `On` names the devices, and `at` must give a place on each of them, so a widget that lacks one
 * doesn't compile.
 */
export interface FirstWidget<On extends string = Device> {
  readonly about: string;
  readonly html: string;
  /** On the screen in the hall, `wellness_element` names the figure. */
  readonly click?: Omit<ClickWidgetInfo, 'wellness_element'> & { readonly wellness_element?: FigureKey };
  readonly at: Readonly<Record<On, Cells>>;
}

/**
 * `click` is spread last, so a widget can replace the shared action or its times. In the uses
 * below the tag is also a class in the picture; change both together.
 */
const reward = (picture: string, tag: string, click: ClickWidgetInfo) => ({
  html: picture,
  click: { action: 'decrement', actionTag: tag, actionStartms: 200, actionEndms: 1500, ...click } as const,
});

/** The play board of a match, for fans' phones. */
const LUMORA: Readonly<Record<string, FirstWidget>> = {
  'Star cards': {
    about: 'The stars to cheer for.',
    html: LIVE_MARKERS.stars,
    at: { WEB: [0, 0, 4, 5], TAB: [0, 0, 3, 5], MOBILE: [0, 0, 3, 4] },
  },
  Whistles: {
    about: 'Every 25th cheer earns one.',
    ...reward('<img class="whistle-picture" src="assets/images/whistle.svg" alt="">', 'whistle-picture', {
      wellness_element: 'WHISTLES',
      updateField: 'whistles',
      audioFile: 'assets/whistle.mp3',
      actionClass: 'whistling',
    }),
    at: { WEB: [4, 0, 2, 1], TAB: [3, 0, 1, 1], MOBILE: [0, 4, 1, 1] },
  },
  Claps: {
    about: 'Every 10th cheer earns one.',
    ...reward('<i class="fas fa-hands-clapping claps-picture"></i>', 'claps-picture', {
      wellness_element: 'CLAPS',
      updateField: 'claps',
      audioFile: 'assets/claps.wav',
      actionClass: 'clapping',
    }),
    at: { WEB: [6, 0, 2, 1], TAB: [4, 0, 1, 1], MOBILE: [1, 4, 1, 1] },
  },
  Waves: {
    about: 'Every 30th cheer earns one.',
    ...reward('<i class="fas fa-hand waves-picture"></i>', 'waves-picture', {
      wellness_element: 'WAVES',
      updateField: 'waves',
      audioFile: 'assets/cheersound.mp3',
      actionClass: 'waving',
    }),
    at: { WEB: [8, 0, 2, 1], TAB: [5, 0, 1, 1], MOBILE: [2, 4, 1, 1] },
  },
  'Fan metric': {
    about: 'What the fan did in the last minute, beside all fans.',
    html: LIVE_MARKERS.lumora,
    at: { WEB: [4, 1, 4, 3], TAB: [3, 1, 3, 2], MOBILE: [0, 5, 2, 2] },
  },
  'Heart rate': {
    about: 'The fan’s pulse, to share, and the average of all who did.',
    html: LIVE_MARKERS.bpm,
    at: { WEB: [8, 1, 2, 3], TAB: [3, 3, 1, 2], MOBILE: [2, 5, 1, 2] },
  },
  'Sponsor ad': {
    about: 'The sponsors’ banners.',
    html: LIVE_MARKERS.ads,
    at: { WEB: [4, 4, 4, 1], TAB: [4, 4, 2, 1], MOBILE: [0, 7, 3, 1] },
  },
  'Lumora-share': {
    about: 'Leads to the fan’s share card.',
    html: LIVE_MARKERS.share,
    at: { WEB: [8, 4, 2, 1], TAB: [4, 3, 2, 1], MOBILE: [0, 8, 3, 1] },
  },
};

/** For people who wear a device. */
const VANTRO: Readonly<Record<string, FirstWidget>> = {
  Fitness: {
    about: 'Steps and distance of the day.',
    html: LIVE_MARKERS.vantro,
    at: { WEB: [0, 0, 5, 4], TAB: [0, 0, 4, 3], MOBILE: [0, 0, 3, 3] },
  },
  Pulse: {
    about: 'The heart rate, and the average of all who share theirs.',
    html: LIVE_MARKERS.bpm,
    at: { WEB: [5, 0, 2, 2], TAB: [4, 0, 2, 2], MOBILE: [0, 3, 1, 2] },
  },
  Sponsors: {
    about: 'The sponsors’ banners.',
    html: LIVE_MARKERS.ads,
    at: { WEB: [5, 2, 5, 2], TAB: [4, 2, 2, 1], MOBILE: [1, 3, 2, 2] },
  },
};

const positionAt = ([x, y, cols, rows]: Cells): GridPosition => ({ x, y, cols, rows });

/**
 * A widget without `click` gets no parameters. For the whistles `actionStartms` is the third key,
 * so it becomes an INPUT_NUMBER with the default '200' and sequence 3, as the sequence counts from
 * 1. All values are kept as text.
 */
function parametersOf({ click = {} }: Pick<FirstWidget, 'click'>, { lookup }: SeedWork): WidgetParameter[] {
  return Object.entries(click).map(([parameter_name, value], place) => ({
    parameter_name,
    parameter_display_name: parameter_name,
    parameter_type: lookup('WIDGET_PARAMETER_TYPES', typeof value === 'number' ? 'INPUT_NUMBER' : 'INPUT_TEXT'),
    default_value: String(value),
    default_value_to_display: String(value),
    param_display_sequence: place + 1,
    param_enabled: true,
    param_mandatory: false,
  }));
}

/**
 * Definitions and dashboard are matched by position throughout: `types` runs parallel to
 * `devices`, and `widgets` parallel to `definitions`. Sorting or filtering one of them alone would
 * put widgets in the wrong place or under the wrong device.
 */
export async function addBoard<On extends string>(
  seeding: SeedWork,
  [dashboard_name, description]: readonly [string, string],
  devices: readonly On[],
  first: Readonly<Record<string, FirstWidget<On>>>,
): Promise<void> {
  const { add, addAll, enterprise, lookup, work } = seeding;
  // Both the definitions and the dashboard belong to `enterprise(0)`, the platform's own.
  const [common, types] = [
    { enterprise: enterprise(0), is_enabled: true },
    devices.map((name) => lookup('WIDGET_TYPES', name)),
  ];
  // `Object.values` has the same order as the `Object.entries` below, so `widgets[place]` is the
  // source of `definitions[place]`, provided that `addAll` returns records in the order given.
  const widgets = Object.values(first);
  // These come before the dashboard because it needs their ids. The same html is stored for each
  // device type, and the names in `dynamicParams` are the keys of `click`, the same ones that
  // `parametersOf` turns into parameters.
  const definitions = await addAll(
    widgetDefinition,
    Object.entries(first).map(([widget_name, widget]) => ({
      ...common,
      widget_name,
      description: widget.about,
      widget_theme: lookup('UI_THEMES', 'DEFAULT'),
      // The board draws the widget from its own figures; the query only has to declare the parameters.
      widget_query: [
        ...(widget.click ? [`const dynamicParams = ['${Object.keys(widget.click).join("', '")}'];`] : []),
        '{ "tablename": "wellnesselements", "columns": { "value": { "count": true } } }',
      ].join('\n'),
      widget_html: types.map((device_type) => ({ device_type, widget_html: widget.html })),
      widget_params: parametersOf(widget, seeding),
    })),
  );
  // One time for all placed widgets, taken from the work and not from the clock.
  const stamps = { createdAt: work.now.toISOString(), updatedAt: work.now.toISOString() };
  // Each device gets its own placement of each widget: Lumora's 8 widgets on 3 devices make 24.
  // Claps on TAB, for instance, lands at x 4, y 0 with one column and one row.
  await add(dashboard, {
    ...common,
    dashboard_name,
    description,
    dashboard_type: types,
    widgets: devices.map((device, group) => ({
      device_type: types[group]!,
      widgets: definitions.map(({ _id, widget_name, description: widget_description, widget_params }, place) => ({
        widget_id: _id,
        widget_name,
        widget_description,
        widget_enabled: true,
        widget_params: placedParameters(widget_params, work.now),
        ...positionAt(widgets[place]!.at[device]),
        ...stamps,
      })),
    })),
  });
}

/** The platform's boards serve every enterprise that has no dashboard of the same name. */
export default seed('live boards', 16, async (seeding) => {
  await addBoard(seeding, ['Lumora', 'The play board on fans’ phones.'], DEVICES, LUMORA);
  await addBoard(seeding, ['Vantro', 'The fitness board of people who wear a device.'], DEVICES, VANTRO);
});
