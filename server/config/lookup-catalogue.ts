import type { Translations } from '../../domain/config/languages.ts';
import { lookupKeyOf } from '../../domain/config/lookup-code.ts';
import { commerceLookups } from './lookups/commerce.ts';
import { configurationLookups } from './lookups/configuration.ts';
import { countryLookups } from './lookups/countries.ts';
import { customerLookups } from './lookups/customers.ts';
import { enterpriseLookups } from './lookups/enterprises.ts';
import { eventLookups } from './lookups/events.ts';
import { facilityLookups } from './lookups/facilities.ts';
import { financeLookups } from './lookups/finance.ts';
import type { FirstCode, FirstLookups } from './lookups/first-code.ts';
import { healthLookups } from './lookups/health.ts';
import { peopleLookups } from './lookups/people.ts';
import { preferenceLookups } from './lookups/preferences.ts';
import { projectLookups } from './lookups/projects.ts';
import { reportLookups } from './lookups/reports.ts';
import { socialLookups } from './lookups/social.ts';
import { sportsLookups } from './lookups/sports.ts';
import { commerceWords } from './lookups/words/commerce.ts';
import { communityWords } from './lookups/words/community.ts';
import { configurationWords } from './lookups/words/configuration.ts';
import { enterprisesWords } from './lookups/words/enterprises.ts';
import { everydayWords } from './lookups/words/everyday.ts';
import { peopleWords } from './lookups/words/people.ts';
import type { Words } from './lookups/words/words.ts';
import { workWords } from './lookups/words/work.ts';
import { workforceLookups } from './lookups/workforce.ts';

/** The lookup types of a new installation, by the application that they belong to. */
const BY_APPLICATION: readonly (readonly [application: string, lookups: FirstLookups])[] = [
  ['CORE_FEATURES_MANAGER', { ...configurationLookups, ...preferenceLookups, ...peopleLookups, ...enterpriseLookups, ...countryLookups }],
  ['SOCIAL', socialLookups],
  ['EVENTS', eventLookups],
  ['SPORTS', sportsLookups],
  ['COMMERCE', commerceLookups],
  ['FACILITIES', facilityLookups],
  ['HEALTH', healthLookups],
  ['WORK', { ...projectLookups, ...workforceLookups }],
  ['CRM', customerLookups],
  ['FINANCE', financeLookups],
  ['REPORTS', reportLookups],
];

const WORDS: Words = {
  ...everydayWords, ...configurationWords, ...peopleWords, ...enterprisesWords, ...communityWords, ...commerceWords, ...workWords,
};

export interface CatalogueCode {
  readonly key: string;
  readonly text: string;
  readonly about: string;
  readonly translations: Translations;
}
export interface CatalogueType {
  readonly name: string;
  readonly application: string;
  readonly codes: readonly CatalogueCode[];
}

function catalogueCode(code: FirstCode): CatalogueCode {
  const { text, key = lookupKeyOf(text), about = '' }: Exclude<FirstCode, string> = typeof code === 'string' ? { text: code } : code;
  const [hd, sp] = WORDS[text] ?? [];
  return { key, text, about, translations: { hd, sp } };
}

export const FIRST_LOOKUPS: readonly CatalogueType[] = BY_APPLICATION.flatMap(([application, lookups]) =>
  Object.entries(lookups).map(([name, codes]) => ({ name, application, codes: codes.map(catalogueCode) })),
);
