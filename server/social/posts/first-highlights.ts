/*
 * Writes a new list of highlights into the configuration of each demo enterprise. Events and
 * surveys are read from the records, turned into entries of one shape and stored together, events
 * first. The events, the surveys and the option record itself must exist before this runs.
 */
import { configOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { survey } from '../../../domain/engagement/surveys/survey.ts';
import { event } from '../../../domain/events/event.ts';
import { EVERYONE_GROUP_NAME } from '../../../domain/social/groups/group.ts';
import type { ConfigHighlightEntry } from '../../../domain/social/posts/highlights.ts';
import { DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** Each demo enterprise highlights its next public events until they begin, and its surveys of everyone until they end. */
export default seed('highlights', 40, async ({ work: { records }, daysFromNow }) => {
  // The same page id, label and record id go under several names, which have to stay in step. The
  // start lies three days back, so an entry has begun as soon as it is stored.
  const entry = (
    page_name: PageKind,
    pageText: string,
    _id: number,
    name: string,
    until: string,
  ): ConfigHighlightEntry => {
    const page_id = pageIdOf(page_name);
    return {
      object_type: page_id,
      objectTypeName: pageText,
      object_type_Name: pageText,
      object_type_obj: { _id: page_id, page_id, page_name, page_display_name: pageText },
      object_name: _id,
      object_Name: name,
      object_name_obj: { ID: _id, NAME: name, _id },
      start_datetime: daysFromNow(-3),
      close_datetime: until,
      enabled: true,
      Enabled: 'Yes',
    };
  };
  for (const { id } of DEMO_ENTERPRISES) {
    const there = { path: 'enterprise.enterprise_id', is: id };
    // An event that starts tomorrow is left out, as the range begins two days from now.
    const coming = [
      there,
      { path: 'start_datetime', from: daysFromNow(2) },
      { path: 'privacy_type.lookup_name', is: 'PUBLIC' },
    ];
    // Takes the four earliest of these.
    const events = await records.find(event, { all: coming }, { sort: 'start_datetime$1', limit: 4 });
    // Only the first group counts. A survey without groups is left out too, because its missing
    // name doesn't equal the one sought.
    const surveys = (await records.find(survey, there)).filter(
      ({ group }) => group[0]?.group_name === EVERYONE_GROUP_NAME,
    );
    const entries = [
      ...events.map((one) => entry('EVENTS', 'Events', one._id, one.event_name, one.start_datetime)),
      ...surveys.map((one) => entry('SURVEYS', 'Surveys', one._id, one.survey_name, one.end_datetime)),
    ];
    const named = { path: 'configoption_name', is: configOptionNamesEnum.configHighlights };
    const option = await records.first(configOption, { all: [there, named] });
    // Replaces the stored list as a whole, even by an empty one. The option is not created here,
    // so a missing one makes this fail.
    await records.update(configOption, option!._id, { configoption_json: entries as never });
  }
});
