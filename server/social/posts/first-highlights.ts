import { configOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { event } from '../../../domain/events/event.ts';
import type { ConfigHighlightEntry } from '../../../domain/social/posts/highlights.ts';
import { DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** Each demo enterprise highlights its next public events, until they begin. */
export default seed('highlights', 40, async ({ work: { records }, daysFromNow }) => {
  const page = {
    _id: pageIdOf('EVENTS'),
    page_id: pageIdOf('EVENTS'),
    page_name: 'EVENTS',
    page_display_name: 'Events',
  };
  for (const { id } of DEMO_ENTERPRISES) {
    const there = { path: 'enterprise.enterprise_id', is: id };
    const coming = [
      there,
      { path: 'start_datetime', from: daysFromNow(2) },
      { path: 'privacy_type.lookup_name', is: 'PUBLIC' },
    ];
    const events = await records.find(event, { all: coming }, { sort: 'start_datetime$1', limit: 4 });
    const entries = events.map(({ _id, event_name, start_datetime }): ConfigHighlightEntry => ({
      object_type: page._id,
      objectTypeName: 'Events',
      object_type_Name: 'Events',
      object_type_obj: page,
      object_name: _id,
      object_Name: event_name,
      object_name_obj: { ID: _id, NAME: event_name, _id },
      start_datetime: daysFromNow(-3),
      close_datetime: start_datetime,
      enabled: true,
      Enabled: 'Yes',
    }));
    const named = { path: 'configoption_name', is: configOptionNamesEnum.configHighlights };
    const option = await records.first(configOption, { all: [there, named] });
    await records.update(configOption, option!._id, { configoption_json: entries as never });
  }
});
