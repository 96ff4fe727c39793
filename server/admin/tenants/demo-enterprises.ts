/*
 * Holds the fixed data of the platform and the demo enterprises, and turns it into the parts of
 * records that seeding needs. An entry keeps plain names for its time zone, currency, country and
 * state; the functions below resolve them to references through the seed work's lookup or a search
 * in the records. The names must therefore match existing lookups and states exactly.
 */
import { state } from '../../../domain/admin/config/state.ts';
import { LANGUAGES } from '../../../domain/admin/config/languages.ts';
import type { AddressEntry, Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { UserPreferences } from '../../../domain/admin/users/preferences.ts';
import type { SeedWork } from '../../engine/seeds/seed.ts';

/** The enterprises that everybody can try the app with, and the platform itself. */
export interface DemoEnterprise {
  /**
   * Other entries and the tests refer to enterprises by this number, so it must stay the same once
   * given.
   */
  readonly id: number;
  readonly name: string;
  /**
   * Goes into the office mail address in lower case, so it has to be a single word that can stand
   * in a domain name.
   */
  readonly short: string;
  readonly type?: string;
  readonly category?: string;
  /**
   * Enterprise fields without a member of their own here, such as the parent of Lakeside.
   */
  readonly more?: Partial<Enterprise>;
  /** Names the enterprise's pictures. */
  readonly picture: string;
  readonly colour: string;
  /** Newcomers see the introduction slides first. */
  readonly introduces?: true;
  /** Wide windows show the menus in the header, not in a sidebar. */
  readonly topMenu?: true;
  readonly about: string;
  /**
   * A lookup name from TIME_ZONES, as the currency below is one from CURRENCIES.
   */
  readonly zone: string;
  readonly currency: string;
  /**
   * Country and dial are lookup names, while state is compared with state_name in the stored
   * states. The other parts are copied as they stand.
   */
  readonly address: {
    line: string;
    city: string;
    zip: string;
    country: string;
    state: string;
    dial: string;
    phone: string;
  };
}

/**
 * Kept out of the list below, so code that walks through the demo enterprises has to add the
 * platform itself. It has neither type nor category.
 */
export const PLATFORM: DemoEnterprise = {
  id: 0,
  name: 'Platform',
  short: 'Platform',
  picture: 'platform',
  colour: '#0057b2',
  about: 'Looks after all enterprises and what they share.',
  zone: 'UTC',
  currency: 'USD',
  address: {
    line: '1 Market Square',
    city: 'Austin',
    zip: '73301',
    country: 'UNITED_STATES',
    state: 'Texas',
    dial: '+1-UNITED STATES',
    phone: '5125550100',
  },
};

/**
 * Lakeside repeats Ridge's id and short name as its parent, so a change to either in the first
 * entry must be made in the second too.
 */
export const DEMO_ENTERPRISES: readonly DemoEnterprise[] = [
  {
    id: 1,
    name: 'Ridge School',
    short: 'Ridge',
    type: 'SCHOOLS',
    more: { allow_child_enterprises: true },
    picture: 'ridge',
    colour: '#1d4e89',
    about: 'A high school in the hills with strong teams and a lively community.',
    zone: 'IST',
    currency: 'INR',
    address: {
      line: '12 Ridge Road',
      city: 'Bengaluru',
      zip: '560001',
      country: 'INDIA',
      state: 'Karnataka',
      dial: '+91-INDIA',
      phone: '8055550112',
    },
  },
  {
    id: 2,
    name: 'Lakeside School',
    short: 'Lakeside',
    type: 'SCHOOLS',
    more: { parent_enterprise_id: { _id: 1, short_name: 'Ridge' } },
    picture: 'lakeside',
    colour: '#0f766e',
    introduces: true,
    about: 'The sister school of Ridge, down by the lake.',
    zone: 'IST',
    currency: 'INR',
    address: {
      line: '4 Lake View',
      city: 'Mysuru',
      zip: '570001',
      country: 'INDIA',
      state: 'Karnataka',
      dial: '+91-INDIA',
      phone: '8215550104',
    },
  },
  {
    id: 3,
    name: 'Harbour Works',
    short: 'Harbour',
    type: 'BUSINESSES',
    picture: 'harbour',
    colour: '#9a4a0b',
    introduces: true,
    about: 'Builds and repairs what ships and ports need.',
    zone: 'CET',
    currency: 'EUR',
    address: {
      line: 'Am Kai 7',
      city: 'Hamburg',
      zip: '20457',
      country: 'GERMANY',
      state: 'Hamburg',
      dial: '+49-GERMANY',
      phone: '4055550107',
    },
  },
  {
    id: 4,
    name: 'Maple Grove School',
    short: 'Maple',
    type: 'SCHOOLS',
    more: { is_predefined: false },
    picture: 'maple',
    colour: '#9f1239',
    topMenu: true,
    introduces: true,
    about: 'A small school that is just about to join.',
    zone: 'EST',
    currency: 'CAD',
    address: {
      line: '88 Grove Avenue',
      city: 'Toronto',
      zip: 'M5V 2T6',
      country: 'CANADA',
      state: 'Ontario',
      dial: '+1-CANADA',
      phone: '4165550188',
    },
  },
];

/**
 * For Ridge this gives '12 Ridge Road, 560001 Bengaluru'.
 */
export const addressText = ({ address }: DemoEnterprise) => `${address.line}, ${address.zip} ${address.city}`;
export const mailOf = ({ short }: DemoEnterprise) => `office@${short.toLowerCase()}.example.org`;

/** What people see who have set no preferences of their own. */
export function preferencesOf(enterprise: DemoEnterprise, lookup: SeedWork['lookup']): UserPreferences {
  // Takes the first language of the list, so English has to stay in front. The display name is
  // split off and left out of the preference. With an empty list the destructuring would throw.
  const [{ language_display_name: _, ...english }] = LANGUAGES as [(typeof LANGUAGES)[number]];
  return {
    default_language: english,
    default_timezone: lookup('TIME_ZONES', enterprise.zone),
    default_theme: lookup('UI_THEMES', 'DEFAULT'),
    default_currency: lookup('CURRENCIES', enterprise.currency),
    default_currency_format: lookup('AMOUNT_FORMATS', '123,456.00'),
    default_date_format: lookup('DATE_FORMATS', 'DD-MMM-YYYY'),
    default_rows_per_page: 10,
    default_font_size: '1',
    default_font: lookup('FONT_NAMES', 'OPEN_SANS'),
  };
}

export async function addressOf(enterprise: DemoEnterprise, { work, lookup }: SeedWork): Promise<AddressEntry> {
  // The state's name is renamed here because `state` already stands for the imported record type
  // that the search needs.
  const { line, city, zip, country, state: name, dial, phone } = enterprise.address;
  // States must be stored before this runs. If none has the name, the address is still made, with
  // the empty search result as its state.
  const found = await work.records.first(state, { path: 'state_name', is: name });
  return {
    address_label: 'Main',
    address_line1: line,
    city,
    country: lookup('COUNTRIES', country),
    state: found && { state_id: found._id, state_name: found.state_name },
    ZIP: zip,
    email: mailOf(enterprise),
    phone_country_code: lookup('COUNTRY_CODES', dial),
    phone,
    primary: true,
  };
}
