import { faq } from '../../../domain/engagement/faqs/faq.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { whereCallerCan } from '../../engine/records/where-caller.ts';

export default [
  page('FAQS', {
    names: { en: 'FAQs', hd: 'अक्सर पूछे जाने वाले प्रश्न', sp: 'Preguntas frecuentes', te: 'తరచూ అడిగే ప్రశ్నలు' },
    application: 'ENGAGEMENT',
    route: '/faqs/list',
    tables: ['faqs'],
    searchFields: ['question_statement', 'answer', 'application'],
    access: { admin: ['CREATE', 'EDIT'], guest: ['VIEW'] },
    places: [{ menu: 'TAKE_PART', icon: 'circle-question', order: 400 }],
    search: { view: '/faqs/:id/view' },
  }),
  collection(faq, {
    access: { remove: 'nobody' },
    sort: 'module.page_display_name$1',
    visible: async ({ work }) => ({
      any: [await whereCallerCan(work, 'FAQS', 'EDIT'), { path: 'is_enabled', is: true }],
    }),
  }),
];
