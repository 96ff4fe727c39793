/*
 * Turns the stored widgets of a board into ones that can be drawn, one for one and in the same
 * order. From a widget's HTML and click information it works out what kind it is, which live
 * figures it needs and under which key the device keeps its data. It holds no state, so the same
 * board gives equal widgets each time.
 */
import { clickInfoOf, labelsOf, type ClickWidgetInfo } from '../../../domain/health/boards/board-widgets.ts';
import type { Board, BoardWidget } from '../../../domain/reports/dashboards/board.ts';
import { framedAddress, LIVE_MARKERS, resultKindOf } from '../../../domain/reports/dashboards/widget-markers.ts';

/** Widgets that the board draws by itself, by the exact HTML that stands for each. */
const MARKERS = {
  ...LIVE_MARKERS,
  teams: '<span type="teams"></span><p></p>',
  events: '<span type="events"></span><p></p>',
} as const;
type Marked = keyof typeof MARKERS;

export interface PlacedWidget extends BoardWidget {
  readonly key: number;
  readonly name: string;
  /** An "action" counts rewards, a "result" shows the rows of its query; "own" is HTML with the board's figures. */
  readonly kind: Marked | 'action' | 'result' | 'own';
  readonly labels: readonly string[];
  readonly click_widget_info: ClickWidgetInfo;
  /**
   * Made of board and widget: widget 17 of board 4 has dashboard_4_widget_17_data. Another board's
   * layout therefore has stored figures of its own.
   */
  readonly localStorageKey: string;
  /** What arrives for all fans and is kept with the widget. */
  readonly feeds: readonly ('heartRate' | 'fanMetric')[];
}

const WHISTLE = {
  widget_html: '<img src="assets/images/whistle.svg" alt="">',
  click_widget_info: {
    wellness_element: 'WHISTLES',
    action: 'decrement',
    updateField: 'whistles',
    audioFile: 'assets/whistle.mp3',
  },
} as const;

/**
 * The order matters. A marker has to match to the letter, so one more space makes it ordinary
 * HTML; then a reward goes before a query or a framed address, and what is left is own HTML.
 */
function kindOf(html: string, click: ClickWidgetInfo): PlacedWidget['kind'] {
  const marked = (Object.keys(MARKERS) as Marked[]).find((kind) => MARKERS[kind] === html);
  if (marked) return marked;
  if (click.wellness_element) return 'action';
  return resultKindOf(html) || framedAddress(html) ? 'result' : 'own';
}

function placed(widget: BoardWidget, boardId: number): PlacedWidget {
  const [labels, click_widget_info] = [labelsOf(widget.widget_html), clickInfoOf(widget)];
  const kind = kindOf(widget.widget_html, click_widget_info);
  // A feed is needed by the widget that the board draws for it, and also by any HTML that names
  // one of its figures as a label.
  const shows = (marker: Marked, ...figures: string[]) =>
    kind === marker || figures.some((one) => labels.includes(one));
  // The last spread wins over the fields above it: a whistle becomes an action with the HTML and
  // click information of WHISTLE, while its labels remain those read from the marker.
  return {
    ...widget,
    key: widget.widget_id,
    name: widget.widget_name,
    labels,
    click_widget_info,
    localStorageKey: `dashboard_${boardId}_widget_${widget.widget_id}_data`,
    feeds: [
      ...(shows('bpm', 'hrAvg', 'hrTotal') ? (['heartRate'] as const) : []),
      ...(shows('lumora', 'totalSum') ? (['fanMetric'] as const) : []),
    ],
    ...(kind === 'whistle' ? { kind: 'action', ...WHISTLE } : { kind }),
  };
}

export const placedWidgets = ({ _id, widgets }: Board): PlacedWidget[] => widgets.map((widget) => placed(widget, _id));
