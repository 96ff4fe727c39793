import { page } from '../engine/pages/page.ts';

export default page('EVENTS', {
  names: { en: 'Events', hd: 'कार्यक्रम', sp: 'Eventos', te: 'ఈవెంట్‌లు' },
  application: 'EVENTS',
  route: '/events/events/list',
  tables: ['events', 'eventregistrations'],
  searchFields: [
    'event_name',
    'address.venue',
    'organizer',
    'group',
    'privacy_type',
    'event_location_type',
    'start_datetime',
  ],
  access: {
    member: ['CREATE', 'EDIT', 'COPY', 'CANCEL', 'EXTEND', 'INVITE_MEMBERS', 'ACTIVATE', 'INACTIVATE'],
    external: ['CHECKIN', 'CHECKOUT', 'CALL'],
    // Guests are asked to sign in when they register.
    guest: ['VIEW', 'FILTERS', 'LOCATE', 'REQUEST', 'VIEWCALENDER'],
  },
  places: [
    { menu: 'COMMUNITY', icon: 'calendar-days', order: 400 },
    { menu: 'FOOTER', icon: 'calendar-days', order: 30 },
  ],
  search: { view: '/events/events/:id/view' },
  settings: {
    module_settings: { is_config_highlights_enabled: true, is_activity_enabled: true },
    display_setttings: { LIST_VIEW: true, GRID_VIEW: true, CALENDAR_VIEW: true },
  },
});
