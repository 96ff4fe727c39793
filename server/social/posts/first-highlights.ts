import { configOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { event } from '../../../domain/events/event.ts';
import type { HighlightEntry } from '../../../domain/social/posts/highlights.ts';
import { DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** Each demo enterprise highlights its next public events, until they begin. */
export default seed('highlights', 40, async ({ work: { records }, daysFromNow }) => {
  for (const { id } of DEMO_ENTERPRISES) {
    const there = { path: 'enterprise.enterprise_id', is: id };
    const coming = [
      there,
      { path: 'start_datetime', from: daysFromNow(2) },
      { path: 'privacy_type.lookup_name', is: 'PUBLIC' },
    ];
    const events = await records.find(event, { all: coming }, { sort: 'start_datetime$1', limit: 4 });
    const entries = events.map(({ _id, start_datetime }): HighlightEntry => ({
      object_type_obj: { page_name: 'EVENTS', _id: pageIdOf('EVENTS') },
      object_name_obj: { ID: _id, _id },
      start_datetime: daysFromNow(-3),
      close_datetime: start_datetime,
      enabled: true,
    }));
    const named = { path: 'configoption_name', is: configOptionNamesEnum.configHighlights };
    const option = await records.first(configOption, { all: [there, named] });
    await records.update(configOption, option!._id, { configoption_json: entries as never });
  }
});
