/*
 * Declares three pages over the same `enterprises` table, each with its own route, menu place and
 * search settings. They differ in who gets in: the platform has the full set of rights on all
 * three, administrators may view the first, and guests may view the schools.
 */
import { page } from '../../engine/pages/page.ts';

/**
 * Shared by the three pages, so a right added or removed here changes all of them.
 */
const keepers = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'CHILD_CREATE', 'STATS', 'FILTERS'] as const;

/**
 * The name 'ENTERPRISES' is also what `changeReferralCodes` passes to its rights checks, so the
 * two must agree.
 */
export default [
  page('ENTERPRISES', {
    names: { en: 'Enterprises', hd: 'संस्थाएँ', sp: 'Entidades', te: 'సంస్థలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/enterprises',
    tables: ['enterprises'],
    settings: { module_settings: { is_activity_enabled: true } },
    search: { view: '/enterprises/enterprises/:id/view' },
    access: { platform: keepers, admin: ['VIEW'] },
    places: [{ menu: 'ADMIN', icon: 'building', order: 310 }],
  }),
  page('SCHOOLS', {
    names: { en: 'Schools', hd: 'विद्यालय', sp: 'Escuelas', te: 'పాఠశాలలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/schools',
    tables: ['enterprises'],
    searchFields: ['enterprise_name', 'short_name', 'enterprise_category'],
    access: { platform: keepers, guest: ['VIEW'] },
    places: [{ menu: 'COMMUNITY', icon: 'school', order: 390 }],
  }),
  page('COUNTRIES', {
    names: { en: 'Countries', hd: 'देश', sp: 'Países', te: 'దేశాలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/countries',
    tables: ['enterprises'],
    searchFields: ['enterprise_name', 'short_name', 'status'],
    access: { platform: keepers },
    places: [{ menu: 'ADMIN', icon: 'globe', order: 330 }],
  }),
];
