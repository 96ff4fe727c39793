import { LANGUAGES, textIn, translationsOf } from '../../../domain/admin/config/languages.ts';
import { onboardingScreen, shownScreens } from '../../../domain/admin/config/onboarding-screen.ts';
import { page } from '../../engine/pages/page.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { collection } from '../../engine/records/collection.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { DEMO_ENTERPRISES, PLATFORM } from '../tenants/demo-enterprises.ts';
import { keepScene, type Scene } from '../tenants/scenes.ts';
import { enabledUnlessAdmin } from './enabled-unless-admin.ts';

const slide = (title: string, text: string) => `<h2>${title}</h2><p>${text}</p>`;

const FIRST_SLIDES: readonly {
  scene: Scene;
  en(name?: string): string;
  hd(name?: string): string;
  sp(name?: string): string;
  te(name?: string): string;
}[] = [
  {
    scene: 'phone',
    en: (name) =>
      slide(name ? `Welcome to ${name}` : 'Welcome', 'News, events and people: everything is in one place.'),
    hd: (name) => slide(`${name ? `${name} में ` : ''}आपका स्वागत है`, 'समाचार, कार्यक्रम और लोग: सब कुछ एक ही जगह।'),
    sp: (name) =>
      slide(
        `Te damos la bienvenida${name ? ` a ${name}` : ''}`,
        'Noticias, eventos y personas: todo en un solo lugar.',
      ),
    te: (name) => slide(name ? `${name}కు స్వాగతం` : 'స్వాగతం', 'వార్తలు, ఈవెంట్‌లు, వ్యక్తులు: అన్నీ ఒకే చోట.'),
  },
  {
    scene: 'calendar',
    en: () => slide('Know what is on', 'See what is coming up and join in time.'),
    hd: () => slide('जानिए क्या होने वाला है', 'आने वाले कार्यक्रम देखें और समय पर शामिल हों।'),
    sp: () => slide('Entérate de todo', 'Mira lo que viene y apúntate a tiempo.'),
    te: () => slide('ఏమి జరుగుతోందో తెలుసుకోండి', 'రాబోయేవి చూసి, సమయానికి చేరండి.'),
  },
  {
    scene: 'people',
    en: () => slide('Stay in touch', 'Share your news and talk with the people you know.'),
    hd: () => slide('संपर्क में रहें', 'अपने समाचार साझा करें और अपने परिचितों से बात करें।'),
    sp: () => slide('Mantente en contacto', 'Comparte tus noticias y habla con la gente que conoces.'),
    te: () => slide('అందరితో టచ్‌లో ఉండండి', 'మీ వార్తలను షేర్ చేయండి, మీకు తెలిసినవారితో మాట్లాడండి.'),
  },
];

export default [
  collection(onboardingScreen, {
    scope: 'settings',
    // Visitors see the platform's slides before they sign in.
    access: { read: 'visitors' },
    sort: 'display_sequence$1',
    visible: enabledUnlessAdmin,
  }),
  publication('onboard_screens', {
    from: ['onboardscreens'],
    async files(work, enterpriseId) {
      const screens = shownScreens(
        await work.records.find(onboardingScreen, { path: 'enterprise.enterprise_id', is: enterpriseId }),
      );
      return Object.fromEntries(
        LANGUAGES.map(({ language_code }) => [
          `onboard_screens/${language_code}.json`,
          screens.map(({ _id, display_sequence, is_enabled, onboard_image_path, onboard_image_name, ...screen }) => ({
            _id,
            display_sequence,
            is_enabled,
            onboard_image_path,
            onboard_image_name,
            description: textIn(screen, 'description', language_code),
          })),
        ]),
      );
    },
  }),
  page('ONBOARD_SCREENS', {
    names: { en: 'Onboarding screens', hd: 'परिचय स्क्रीन', sp: 'Pantallas de bienvenida', te: 'పరిచయ స్క్రీన్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'configoptions/onboarding/list',
    tables: ['onboardscreens'],
    searchFields: ['description', 'display_sequence'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'FILTERS'] },
    places: [{ menu: 'SETTINGS', icon: 'signs-post', order: 44 }],
  }),
  seed('onboarding screens', 21, async ({ work, addAll, enterprise }) => {
    for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
      // Visitors see the platform's slides: its name means nothing to them yet.
      const name = demo === PLATFORM ? undefined : demo.name;
      const screens = FIRST_SLIDES.map(async ({ scene, en, hd, sp, te }, i) => {
        const { folder, file } = await keepScene(work, onboardingScreen, demo, scene);
        return {
          enterprise: enterprise(demo.id),
          display_sequence: i + 1,
          is_enabled: true,
          description: en(name),
          onboard_image_path: folder,
          onboard_image_name: file,
          language_translations: translationsOf({ hd: hd(name), sp: sp(name), te: te(name) }, 'description'),
        };
      });
      await addAll(onboardingScreen, await Promise.all(screens));
    }
  }),
];
