import { widgetDefinition } from '../../../domain/reports/dashboards/widget-definition.ts';
import { seed } from '../../engine/seeds/seed.ts';

const MARKUP =
  '<p><b>{{userName}}</b> · {{date}}</p><p>Average pulse of the last seven days: <b>{{heartrate}}</b> bpm</p>';
const QUERY = {
  tablename: 'wellnesstrx',
  match: {
    'wellness_element.wellness_element_name': 'Heart Rate',
    user_profile_id: { mine: true },
    captured_time: { days: [-7, 0] },
  },
  columns: { heartrate: { average: 'value' } },
};

export default seed('share widget', 92, async ({ add, enterprise, lookup }) => {
  await add(widgetDefinition, {
    enterprise: enterprise(1),
    // The share card looks for this name.
    widget_name: 'share',
    description: 'Stands below the share card of the play board.',
    widget_theme: lookup('UI_THEMES', 'DEFAULT'),
    is_enabled: true,
    widget_query: JSON.stringify(QUERY, null, 2),
    widget_html: ['WEB', 'MOBILE'].map((name) => ({
      device_type: lookup('WIDGET_TYPES', name),
      widget_html: MARKUP,
    })),
    widget_params: [],
  });
});
