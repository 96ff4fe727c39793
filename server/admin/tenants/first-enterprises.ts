import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { configOption } from '../../../domain/admin/config/config-option.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import {
  defaultUiSettings,
  firstUiSettings,
  type DefaultUiSettings,
} from '../../../domain/admin/tenants/default-ui-settings.ts';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { firstOptions } from '../config/first-options.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';
import { addFirstSettings, startingUiSettings } from './first-settings.ts';
import {
  addressOf,
  addressText,
  DEMO_ENTERPRISES,
  mailOf,
  PLATFORM,
  preferencesOf,
  type DemoEnterprise,
} from './demo-enterprises.ts';

const NORWAY = 5;
const WHITE = '#ffffff';
const TEXT = '#1b1f24';

const picture = async (
  { work }: SeedWork,
  core: AnyCore,
  { id, picture: name }: DemoEnterprise,
  kind: 'logo' | 'background',
) =>
  keepFile(
    work,
    core,
    { public: true },
    id,
    await readFile(join(import.meta.dirname, 'pictures', `${name}-${kind}.svg`)),
    'svg',
  );

const ownRef = ({ id, name, short }: DemoEnterprise): EnterpriseRef => ({
  enterprise_id: id,
  enterprise_name: name,
  short_name: short,
});

/** Addresses and phone numbers are invented, so the platform of a real installation starts without them. */
const hasDemoContent = ({ work }: SeedWork) => work.server.settings.demoContent;

async function recordOf(demo: DemoEnterprise, work: SeedWork): Promise<Partial<Enterprise> & { _id: number }> {
  const { lookup } = work;
  const [icon, background, address] = await Promise.all([
    picture(work, enterprise, demo, 'logo'),
    picture(work, enterprise, demo, 'background'),
    addressOf(demo, work),
  ]);
  return {
    _id: demo.id,
    enterprise: ownRef(demo),
    enterprise_name: demo.name,
    short_name: demo.short,
    description: demo.about,
    address: [],
    ...(hasDemoContent(work) && {
      email: mailOf(demo),
      address: [address],
      contact_details: {
        contact_type: lookup('CONTACT_TYPES', 'PRIMARY'),
        fname: demo.short,
        lname: 'Office',
        email: mailOf(demo),
        phone_country_code: lookup('COUNTRY_CODES', demo.address.dial),
        phone: demo.address.phone,
        phone_extn: '',
      },
    }),
    preferences: preferencesOf(demo, lookup),
    status: lookup('ENTERPRISE_STATUSES', 'ACTIVE'),
    enterprise_category: lookup('ENTERPRISE_CATEGORIES', 'ENTERPRISE'),
    ...(demo.type && { enterprise_type: lookup('ENTERPRISE_TYPES', demo.type) }),
    allow_child_enterprises: false,
    is_predefined: true,
    apk_types: [],
    enterprise_icon_file_path: icon.folder,
    enterprise_icon: icon.file,
    enterprise_background_image_path: background.folder,
    enterprise_background_image: background.file,
    ...demo.more,
  };
}

/** The enterprise's own colour on its bars and buttons, its pictures and its address. */
async function lookOf(demo: DemoEnterprise, owner: EnterpriseRef, work: SeedWork): Promise<Partial<DefaultUiSettings>> {
  const [logo, home, background] = await Promise.all([
    picture(work, defaultUiSettings, demo, 'logo'),
    picture(work, defaultUiSettings, demo, 'background'),
    picture(work, defaultUiSettings, demo, 'background'),
  ]);
  const { colour } = demo;
  return {
    ...(await startingUiSettings(work.work)),
    enterprise: owner,
    enterprise_top_image_file_path: logo.folder,
    enterprise_top_image_file_name: logo.file,
    enterpriseBackgroundImage: `${background.folder}/${background.file}`,
    background_image_path: background.folder,
    background_image_name: background.file,
    enterprise_address: hasDemoContent(work) ? addressText(demo) : '',
    theme_settings: {
      topmenu_bg_color: colour,
      topmenu_text_color: WHITE,
      topmenu_link_color: WHITE,
      topmenu_link_active_color: WHITE,
      header_bg_color: colour,
      header_text_color: WHITE,
      button_primary_bg_color: colour,
      button_primary_text_color: WHITE,
    },
    menu_display_settings: { is_top_menu_enabled: !!demo.topMenu, is_sidebar_menu_enabled: !demo.topMenu },
    header_bg_color: colour,
    application_color: colour,
    background_color: colour,
    text_color: TEXT,
    button_text_color: WHITE,
    link_text_color: colour,
    homeScreen: {
      shortcutFilter: {
        home_screen_path: '/posts/posts/list',
        imageFilePath: home.folder,
        imageName: home.file,
      },
      topText: `Welcome to ${demo.name}`,
      bottomText: hasDemoContent(work) ? 'Questions? Call our office:' : '',
      phoneNumber: hasDemoContent(work) ? `${demo.address.dial.split('-')[0]} ${demo.address.phone}` : '',
    },
    screens: { ...firstUiSettings.screens, onBoardingScreen: { is_screen_enabled: demo.introduces === true } },
    footer_menu_info: { background_color: colour },
  };
}

async function addSettings(demo: DemoEnterprise, work: SeedWork): Promise<void> {
  await work.add(defaultUiSettings, await lookOf(demo, ownRef(demo), work));
  await work.addAll(configOption, firstOptions(ownRef(demo)));
}

async function addDemoEnterprises(work: SeedWork): Promise<void> {
  const { records } = work.work;
  for (const demo of DEMO_ENTERPRISES) {
    // In older data folders they exist already, and belong to the platform.
    if (await records.get(enterprise, demo.id)) await records.update(enterprise, demo.id, { enterprise: ownRef(demo) });
    else {
      await work.add(enterprise, await recordOf(demo, work));
      await addSettings(demo, work);
    }
  }
}

/** The platform itself comes first of all: every other record belongs to it or to an enterprise below it. */
export default [
  seed('platform', 0, async ({ add }) => {
    const { id, name, short } = PLATFORM;
    await add(enterprise, {
      _id: id,
      enterprise: ownRef(PLATFORM),
      enterprise_name: name,
      short_name: short,
      address: [],
      allow_child_enterprises: false,
      is_predefined: true,
      apk_types: [],
    });
  }),
  seed('enterprises', 10, async (work) => {
    await work.work.records.update(enterprise, PLATFORM.id, await recordOf(PLATFORM, work));
  }),
  seed('settings', 11, (work) => addSettings(PLATFORM, work)),
  seed('demo enterprises', 19, addDemoEnterprises, true),
  // Countries are enterprises too. This one has not started yet, so it is offered nowhere but in their list.
  seed('countries', 22, async ({ add, lookup, work }) => {
    const name = 'Norway';
    const own = { enterprise_id: NORWAY, enterprise_name: name, short_name: name };
    await add(enterprise, {
      _id: NORWAY,
      enterprise: own,
      enterprise_name: name,
      short_name: name,
      website_URL: 'https://norway.example.org',
      address: [
        {
          address_label: 'Office',
          address_line1: '1 Fjord Street',
          city: 'Oslo',
          ZIP: '0150',
          country: lookup('COUNTRIES', 'NORWAY'),
          primary: true,
        },
      ],
      status: lookup('ENTERPRISE_STATUSES', 'INACTIVE'),
      enterprise_type: lookup('ENTERPRISE_TYPES', 'COUNTRIES'),
      enterprise_category: lookup('ENTERPRISE_CATEGORIES', 'ENTERPRISE'),
      allow_child_enterprises: true,
      is_predefined: false,
      apk_types: [],
    });
    await addFirstSettings(work, own);
  }),
];
