import { page } from '../../engine/pages/page.ts';

export default [
  page('RESERVATIONS', {
    names: { en: 'Reservations', hd: 'आरक्षण', sp: 'Reservas', te: 'రిజర్వేషన్‌లు' },
    application: 'FACILITIES',
    route: '/facilityreservations/reservations/list',
    tables: ['facilityreservations'],
    settings: { module_settings: { is_activity_enabled: true } },
    access: { member: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'EXTEND', 'CHECKIN', 'CHECKOUT', 'CANCEL', 'LOCATE'] },
    places: [{ menu: 'PLACES', icon: 'calendar-check', order: 300 }],
    searchFields: ['facility', 'facility_type', 'reserved_by', 'event', 'start_datetime'],
  }),
  // These two are only the entries below a record; the page above decides what may be done there.
  page('FACILITY_RESERVATIONS', {
    names: {
      en: 'Facility reservations',
      hd: 'सुविधा स्थल के आरक्षण',
      sp: 'Reservas de la instalación',
      te: 'సదుపాయం రిజర్వేషన్‌లు',
    },
    application: 'FACILITIES',
    route: '/facilities/:id/facilityreservations',
    tables: ['facilityreservations'],
    access: { member: ['VIEW'] },
    places: [{ menu: 'PLACES', icon: 'calendar-check', order: 201, below: 'FACILITIES' }],
  }),
  page('EVENT_RESERVATIONS', {
    names: { en: 'Event reservations', hd: 'कार्यक्रम के आरक्षण', sp: 'Reservas del evento', te: 'ఈవెంట్ రిజర్వేషన్‌లు' },
    application: 'FACILITIES',
    route: '/events/:id/facilityreservations',
    tables: ['facilityreservations'],
    access: { member: ['VIEW'] },
    places: [{ menu: 'COMMUNITY', icon: 'calendar-check', order: 409, below: 'EVENTS' }],
  }),
  page('QR_SCANNER', {
    names: { en: 'Scan a room', hd: 'कमरा स्कैन करें', sp: 'Escanear una sala', te: 'గదిని స్కాన్ చేయండి' },
    application: 'FACILITIES',
    route: '/qrscanner/list',
    access: { member: ['VIEW'] },
    places: [{ menu: 'PLACES', icon: 'qrcode', order: 310, web: false }],
  }),
];
