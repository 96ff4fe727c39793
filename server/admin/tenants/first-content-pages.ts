import { translationsOf } from '../../../domain/admin/config/languages.ts';
import { customScreenContent } from '../../../domain/admin/tenants/custom-screen-content.ts';
import { enterprise as enterpriseCore, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';
import { addressText, DEMO_ENTERPRISES, mailOf, PLATFORM, type DemoEnterprise } from './demo-enterprises.ts';
import { keepScene, storyOf, type Scene } from './scenes.ts';

interface ContentPage {
  readonly name: string;
  readonly hd: string;
  readonly sp: string;
  readonly te: string;
  readonly type: 'LEARN_MORE' | 'INFORMATION' | 'HELP';
  readonly icon: string;
  readonly scene: Scene;
  readonly text: string;
  readonly blocks: readonly (readonly [name: string, text: string])[];
}

const start: ContentPage = {
  name: 'Getting started',
  hd: 'शुरुआत करें',
  sp: 'Primeros pasos',
  te: 'ప్రారంభించండి',
  type: 'INFORMATION',
  icon: 'flag-checkered',
  scene: 'phone',
  text: 'Three small steps, and you are at home here.',
  blocks: [
    ['Make it yours', 'Choose your language, your time zone and light or dark colours in your preferences.'],
    [
      'Find your way',
      'The menu leads to everything that is open to you. On a phone, the tabs below hold what you need most.',
    ],
    [
      'Keep your account safe',
      'Use a password that you use nowhere else, and sign out on devices that others use too.',
    ],
  ],
};

const help = (demo: DemoEnterprise): ContentPage => ({
  name: 'Help and contact',
  hd: 'सहायता और संपर्क',
  sp: 'Ayuda y contacto',
  te: 'సహాయం, సంప్రదింపు',
  type: 'HELP',
  icon: 'circle-question',
  scene: 'people',
  text: 'We are happy to help. Our office answers from Monday to Friday.',
  blocks: [
    [
      'Write to us',
      `Send a mail to <a href="mailto:${mailOf(demo)}">${mailOf(demo)}</a>. You have an answer within two working days.`,
    ],
    ['Visit us', addressText(demo)],
  ],
});

const wayHere = (demo: DemoEnterprise): ContentPage => ({
  name: 'Getting here',
  hd: 'यहाँ कैसे पहुँचें',
  sp: 'Cómo llegar',
  te: 'ఇక్కడికి ఎలా రావాలి',
  type: 'LEARN_MORE',
  icon: 'map-location-dot',
  scene: 'map',
  text: `You find us at ${addressText(demo)}.`,
  blocks: [
    ['By bus', 'The stop is right in front of the main entrance. Buses come every ten minutes.'],
    ['By bicycle', 'There are covered racks beside the gate. Please keep the path clear.'],
    ['By car', 'Visitors park behind the building. Ask at the entrance for a ticket.'],
  ],
});

const SCHOOL: readonly ContentPage[] = [
  {
    name: 'Sports and teams',
    hd: 'खेल और टीमें',
    sp: 'Deportes y equipos',
    te: 'క్రీడలు, జట్లు',
    type: 'LEARN_MORE',
    icon: 'futbol',
    scene: 'match',
    text: 'Football, athletics, hockey and chess: there is a team for everybody.',
    blocks: [
      [
        'Training times',
        '<ul><li>Football: Monday and Thursday, 16:00</li><li>Athletics: Tuesday and Friday, 15:30</li><li>Hockey: Wednesday, 16:00</li></ul>',
      ],
      ['Join a team', 'Come to any training and try it. You need sports shoes and something to drink.'],
    ],
  },
  {
    name: 'Library',
    hd: 'पुस्तकालय',
    sp: 'Biblioteca',
    te: 'గ్రంథాలయం',
    type: 'LEARN_MORE',
    icon: 'book-open',
    scene: 'books',
    text: 'Twelve thousand books, quiet tables and people who know where everything is.',
    blocks: [
      ['Opening hours', 'Monday to Friday from 8:00 to 18:00.'],
      ['Borrowing', 'Take up to five books home for three weeks.'],
    ],
  },
  {
    name: 'School year',
    hd: 'शैक्षणिक वर्ष',
    sp: 'Año escolar',
    te: 'విద్యా సంవత్సరం',
    type: 'LEARN_MORE',
    icon: 'calendar-days',
    scene: 'calendar',
    text: 'Terms, exams and holidays at a glance.',
    blocks: [
      ['Terms', 'The first term ends in December, the second one in June.'],
      ['Days off', 'The school is closed on public holidays and on the Friday after sports day.'],
    ],
  },
];

const COMPANY: readonly ContentPage[] = [
  {
    name: 'Safety at work',
    hd: 'कार्यस्थल पर सुरक्षा',
    sp: 'Seguridad en el trabajo',
    te: 'పనిలో భద్రత',
    type: 'LEARN_MORE',
    icon: 'helmet-safety',
    scene: 'workshop',
    text: 'Everybody goes home healthy. These rules hold in all halls and on the quay.',
    blocks: [
      ['What to wear', 'Helmet, safety shoes and a high-visibility vest. You get them at the gate.'],
      ['In an emergency', 'Press the red button, call the gate and wait at the meeting point beside hall 2.'],
    ],
  },
  {
    name: 'Our yard',
    hd: 'हमारा यार्ड',
    sp: 'Nuestro astillero',
    te: 'మా యార్డ్',
    type: 'LEARN_MORE',
    icon: 'ship',
    scene: 'quay',
    text: 'Two docks, four halls and a crane that lifts a hundred tonnes.',
    blocks: [
      ['What we do', 'We repair hulls and engines, and we build parts that nobody else has in stock.'],
      ['Guided tours', 'Every first Friday of the month at 15:00, from the main gate.'],
    ],
  },
  {
    name: 'Shifts and holidays',
    hd: 'शिफ़्ट और छुट्टियाँ',
    sp: 'Turnos y vacaciones',
    te: 'షిఫ్ట్‌లు, సెలవులు',
    type: 'INFORMATION',
    icon: 'calendar-days',
    scene: 'calendar',
    text: 'When we work, and how you plan your time off.',
    blocks: [
      ['Shifts', 'Early from 6:00, late from 14:00. The plan for the next month is out by the 20th.'],
      ['Holidays', 'Tell your team at least four weeks ahead.'],
    ],
  },
];

const OFFICE: readonly ContentPage[] = [
  {
    name: 'For administrators',
    hd: 'व्यवस्थापकों के लिए',
    sp: 'Para administradores',
    te: 'అడ్మిన్‌ల కోసం',
    type: 'LEARN_MORE',
    icon: 'user-shield',
    scene: 'workshop',
    text: 'You shape what the people in your enterprise see.',
    blocks: [
      ['Words and codes', 'Keep the choices of drop-down lists and their translations below Administration.'],
      ['Your own colours', 'Each enterprise has its own logo, colours and first page.'],
    ],
  },
];

const pagesOf = (demo: DemoEnterprise): readonly ContentPage[] => [
  start,
  ...storyOf(demo, { school: SCHOOL, company: COMPANY, platform: OFFICE }),
  ...(demo.id === 0 ? [] : [wayHere(demo)]),
  help(demo),
];

async function keepMark(work: Work, { _id, enterprise_icon_file_path: path, enterprise_icon: name }: Enterprise) {
  const mark = name && (await work.server.publicFiles.read(`${path}/${name}`));
  if (!mark) return undefined;
  const { folder, file } = await keepFile(work, customScreenContent, { public: true }, _id, mark, 'svg');
  return { file_path: folder, file_name: file };
}

export default seed('content pages', 22, async ({ work, addAll, enterprise, lookup }) => {
  for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
    const owner = await work.records.get(enterpriseCore, demo.id);
    const pages = pagesOf(demo).map(async ({ name, hd, sp, te, type, icon, scene, text, blocks }) => {
      const { folder, file } = await keepScene(work, customScreenContent, demo, scene);
      return {
        enterprise: enterprise(demo.id),
        content_page_name: name.replaceAll(' ', '_').toUpperCase(),
        content_page_display_name: name,
        content_page_type: lookup('CONTENT_PAGE_TYPES', type),
        content_page_description: `<p>${text}</p>`,
        is_enabled: true,
        block_details: blocks.map(([block_name, description], i) => ({
          block_id: i + 1,
          block_name,
          block_description: description.startsWith('<') ? description : `<p>${description}</p>`,
          display_sequence: i + 1,
        })),
        icon: { icon_name: icon },
        image_path: folder,
        image_name: file,
        // The enterprise's own mark stands for the page that everybody should read first.
        ...(name === start.name && { icon_image: await keepMark(work, owner!) }),
        language_translations: translationsOf({ hd, sp, te }, 'display_name'),
      };
    });
    await addAll(customScreenContent, (await Promise.all(pages)) as never);
  }
});
