/*
 * Keeps widget definitions as a record collection and computes what a widget shows. Writes fill
 * the html of empty device groups and check the query; listed records are checked again and marked
 * with their faults. The result read loads one definition, picks the html for the device and runs
 * the query only if that html needs rows.
 */
import { deviceKey, fillEmptyFromFirst } from '../../../domain/reports/dashboards/device-groups.ts';
import { widgetDefinition, type WidgetResult } from '../../../domain/reports/dashboards/widget-definition.ts';
import { framedAddress, liveKindOf } from '../../../domain/reports/dashboards/widget-markers.ts';
import { queryValues } from '../../../domain/reports/parameter-values.ts';
import { notFound, Refusal } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Query } from '../../engine/records/list-request.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { checkQuery, markFaults } from '../query/check-query.ts';
import { runQuery } from '../query/run-query.ts';

/** More than any widget has room for. */
const MOST_ROWS = 100;

/** The query sees what the caller could list in the definition's enterprise. */
async function widgetResult(work: Work, query: Query): Promise<WidgetResult[]> {
  // A missing or non-numeric id becomes NaN, fails the integer test and ends in the same answer as
  // an unknown id.
  const id = Number(query['widget_id']);
  const widget = Number.isSafeInteger(id) ? await work.records.get(widgetDefinition, id) : undefined;
  // A definition in an enterprise where the caller may not act is answered like one that does not
  // exist. This has to come before the 410 below, which confirms that the widget is there.
  if (!widget || !mayActIn(work.caller, widget.enterprise.enterprise_id)) throw notFound();
  if (!widget.is_enabled) throw new Refusal(410, 'The widget is switched off');
  const forDevice = widget.widget_html.find(
    ({ device_type }) => deviceKey(device_type.lookup_name) === query['device'],
  );
  const { widget_html } = forDevice ?? widget.widget_html[0]!;
  // Live and framed widgets need no rows from here, so their query is not run. Otherwise the
  // parameters arrive as one query string; if a name is repeated in it, the last value counts.
  const { columns, rows } =
    liveKindOf(widget_html) || framedAddress(widget_html)
      ? { columns: [], rows: [] }
      : await runQuery(work, widget.widget_query, {
          values: queryValues(widget.widget_params, Object.fromEntries(new URLSearchParams(query['parameters']))),
          enterpriseId: widget.enterprise.enterprise_id,
          language: query['language'],
          most: MOST_ROWS,
        });
  return [{ columns, value: rows, widget_html, widget_theme: widget.widget_theme.lookup_name }];
}

export default collection(widgetDefinition, {
  sort: 'widget_name$1',
  // Fans' share cards find the enterprise's share widget.
  access: { pick: 'external' },
  pick: { fields: ['widget_name', 'description'] },
  async beforeWrite({ draft, work }) {
    // An update that leaves the html out must not touch it, but the query is checked on every
    // write.
    if (draft.widget_html) draft.widget_html = fillEmptyFromFirst(draft.widget_html, 'widget_html');
    await checkQuery(work, 'widget_query', draft);
  },
  // A query that was sound when saved can stop fitting its tables later, so it is checked again
  // when shown.
  present: ({ records, work }) => markFaults(records, (one) => checkQuery(work, 'widget_query', one)),
  reads: { result: { openTo: 'external', run: ({ work, query }) => widgetResult(work, query) } },
});
