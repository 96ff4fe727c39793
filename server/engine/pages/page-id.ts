import { createHash } from 'node:crypto';
import type { PageKind } from '../../../domain/constants/pages.ts';

/** The ids that the first release stored. Records refer to them, so they stay; no page is ever added here. */
const FIRST_RELEASE: Partial<Record<PageKind, number>> = {
  CACHE_SETTINGS: 708,
  CHANGE_ALIAS: 520,
  CHANGE_API_END_POINT: 715,
  CHANGE_PASSWORD: 521,
  COUNTRIES: 530,
  CUSTOM_SCREEN_STATIC_CONTENT: 538,
  DIGITAL_ASEETS: 545,
  ENTERPRISES: 550,
  ENTERPRISE_REGISTRATION_APPROVALS: 551,
  EVENTS: 554,
  FINANCE_FISCAL_YEAR_SETTINGS: 564,
  FINANCE_SETTINGS: 710,
  GLOBALSEARCH: 717,
  GL_ACCOUNT_CLASSES: 571,
  HOME: 716,
  HOMESCREEN1: 578,
  LANGUAGE_TRANSLATIONS: 583,
  LOGIN: 712,
  LOOKUP_CODES: 589,
  LOOKUP_TYPES: 590,
  NOTIFICATIONS: 597,
  ONBOARDINGUI: 711,
  ONBOARD_SCREENS: 599,
  POST: 607,
  SCHOOLS: 628,
  SPONSOR_BANNERS: 633,
  SPONSOR_CAMPAIGNS: 635,
  SPONSOR_CAMPAIGN_CONFIGURATIONS: 636,
  SUBSCRIBE_ENTERPRISES: 714,
};

/** Hashed ids lie between one and two times this: above the ids of ordinary records, and within 32 bits. */
const RANGE = 1_000_000_000;

/** A page's id follows from its name, so it is the same in every installation, whatever order pages arrive in. */
export const pageIdOf = (name: PageKind): number =>
  FIRST_RELEASE[name] ?? RANGE + (createHash('sha256').update(name).digest().readUInt32BE() % RANGE);
