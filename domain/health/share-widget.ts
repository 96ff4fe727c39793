import type { QueryCell } from '../reports/query/report-query.ts';
import { valueOf } from '../reports/parameter-values.ts';
import type { Board } from '../reports/dashboards/board.ts';

/** Its parameters on the play board are those of the enterprise's share widget. */
const PLACED_NAME = 'Lumora-share';
const ENTERPRISE = 'enterpriseId';

/** "&name=value" for each parameter of the share widget, in their order; empty when the board has none. */
export function shareParameters(board: Pick<Board, 'widgets'> | undefined, enterpriseId?: number): string {
  const placed = board?.widgets.find((one) => one.widget_name === PLACED_NAME);
  return (placed?.widget_params ?? [])
    .map((one) => {
      const value = one.parameter_name === ENTERPRISE ? (enterpriseId ?? valueOf(one)) : valueOf(one);
      return `&${encodeURIComponent(one.parameter_name)}=${encodeURIComponent(value ?? '')}`;
    })
    .join('');
}

export interface ShareTexts {
  readonly vantroEnergy: QueryCell;
  readonly heartrate: QueryCell;
  readonly date: string;
  readonly userName: string;
  readonly profileImage: string;
  readonly enterpriseLog: string;
}

/** The words that stand for pictures are written without braces, since they stand in addresses. */
const PLACEHOLDERS: Readonly<Record<keyof ShareTexts, string>> = {
  vantroEnergy: '{{vantroEnergy}}',
  heartrate: '{{heartrate}}',
  date: '{{date}}',
  userName: '{{userName}}',
  profileImage: 'profileImage',
  enterpriseLog: 'enterpriseLog',
};

/** Fills in each placeholder once. Values are escaped; the markup itself is sanitised where it is shown. */
export function filledShareMarkup(markup: string, texts: ShareTexts): string {
  const places = (Object.keys(PLACEHOLDERS) as (keyof ShareTexts)[])
    .map((name) => ({ at: markup.indexOf(PLACEHOLDERS[name]), length: PLACEHOLDERS[name].length, text: texts[name] }))
    .filter(({ at }) => at >= 0)
    .toSorted((a, b) => b.at - a.at);
  return places.reduce(
    (filled, { at, length, text }) => filled.slice(0, at) + escaped(text) + filled.slice(at + length),
    markup,
  );
}

const escaped = (text: QueryCell) => String(text).replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
