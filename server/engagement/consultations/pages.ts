import { page } from '../../engine/pages/page.ts';

const ON_PEOPLE = ['CALL', 'LOCATE', 'MESSAGE'] as const;
const SETTINGS = { module_settings: { is_config_highlights_enabled: true, is_activity_enabled: true } };
const SEARCHED = ['organizer', 'group', 'start_datetime', 'end_datetime'];

// Guests have the right to answer so that they are offered it, and then asked to sign in.
export default [
  page('SURVEYS', {
    names: { en: 'Surveys', hd: 'सर्वेक्षण', sp: 'Encuestas', te: 'సర్వేలు' },
    application: 'ENGAGEMENT',
    route: '/surveys/surveys/list',
    tables: ['surveys'],
    searchFields: ['survey_name', ...SEARCHED],
    access: {
      admin: ['STATS'],
      member: ['CREATE', 'EDIT', 'DELETE', 'EXTEND', 'CANCELLED'],
      guest: ['VIEW', 'RESPOND'],
    },
    places: [{ menu: 'TAKE_PART', icon: 'clipboard-question', order: 100 }],
    search: { view: '/surveys/surveys/:id/view' },
    settings: SETTINGS,
  }),
  page('SURVEY', {
    names: { en: 'Survey participants', hd: 'सर्वेक्षण के प्रतिभागी', sp: 'Participantes de encuestas', te: 'సర్వేలో పాల్గొనేవారు' },
    application: 'ENGAGEMENT',
    access: { member: ['VIEW', ...ON_PEOPLE] },
  }),
  page('POLLS', {
    names: { en: 'Polls', hd: 'पोल', sp: 'Votaciones', te: 'పోల్‌లు' },
    application: 'ENGAGEMENT',
    route: '/polls/polls/list',
    tables: ['polls'],
    searchFields: ['poll_name', 'question', ...SEARCHED],
    access: { admin: ['STATS'], guest: ['VIEW'] },
    places: [{ menu: 'TAKE_PART', icon: 'square-poll-vertical', order: 200 }],
    search: { view: '/polls/polls/:id/view' },
    settings: SETTINGS,
  }),
  page('POLL', {
    names: { en: 'Poll', hd: 'एक पोल', sp: 'Votación', te: 'పోల్' },
    application: 'ENGAGEMENT',
    access: {
      admin: ['STATS'],
      member: ['CREATE', 'EDIT', 'DELETE', 'EXTEND', 'CANCEL', ...ON_PEOPLE],
      guest: ['VIEW', 'VOTE'],
    },
  }),
];
