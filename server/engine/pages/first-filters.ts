import {
  type AdvancedSearchConfig,
  lookupSource,
  pickListSource,
} from '../../../domain/admin/config/module-settings.ts';
import { firstLabelOf } from '../../../domain/admin/config/search-labels.ts';
import type { FieldSpec, ReferenceSpec } from '../../../domain/records/fields.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { servedCollections, type Areas } from '../areas.ts';
import type { AnyCollection } from '../records/collection.ts';
import type { Page, PageAccess } from './page.ts';

const MOST_FIELDS = 7;
/** Fields that accompany another one, and personal data. */
const NOT_SEARCHED = /reason|country_code|time_zone|currency|parent|birth/;
const ROLES = ['platform', 'admin', 'member', 'external', 'guest'] as const;
const CIRCLES: readonly unknown[] = ['platform', 'admins', 'members', 'external', 'guests', 'visitors'];

const collectionOf = (areas: Areas, table: string | undefined): AnyCollection | undefined =>
  servedCollections(areas).find(({ core, servedAs }) => (servedAs ?? core.path) === table);
const pageNamed = (areas: Areas, name: string | undefined) => areas.all('page').find(({ page }) => page === name);

/** How far down the roles the right to look at a page reaches. */
const reachOf = (access: PageAccess = {}) => ROLES.findLastIndex((role) => access[role]?.includes('VIEW'));
const grants = ({ access }: Page, right: string) => Object.values(access).flat().includes(right);

/** The collection that a page lists, if it is a list that can be filtered. */
function listedBy(page: Page, areas: Areas): AnyCollection | undefined {
  const listed = collectionOf(areas, page.tables[0]);
  if (!listed || !page.route || page.searchFields === false) return undefined;
  const isList =
    listed.core.page === page.page ||
    new RegExp(`/(list|${page.tables[0]})$`).test(page.route) ||
    grants(page, 'FILTERS');
  return isList || page.searchFields ? listed : undefined;
}

/** The page with the right, the filters and the views that follow from its records. Its own `settings` hold over them. */
export function withFirstFilters(page: Page, areas: Areas): Page {
  const listed = listedBy(page, areas);
  if (!listed) return page;
  const { core, scope = 'tenant' } = listed;
  const viewers = ROLES[reachOf(page.access)];
  const isSwitched = !!core.fields?.['is_enabled'] && grants(page, 'INACTIVATE');
  const { member = [], external = [] } = page.access;
  const filters = {
    advanced_search: true,
    MINE: [...member, ...external].includes('CREATE'),
    ENABLED: isSwitched,
    DISABLED: isSwitched,
    LAST_7: scope === 'tenant',
    LAST_30: scope === 'tenant',
  };
  const hasPicture = Object.values(core.fields ?? {}).some((spec) => spec?.kind === 'image');
  const views = {
    GRID_VIEW: hasPicture && (scope === 'tenant' || reachOf(page.access) >= ROLES.indexOf('member')),
    ...(core.period && { CALENDAR_VIEW: true }),
  };
  return {
    ...page,
    access: { ...page.access, ...(viewers && { [viewers]: [...page.access[viewers]!, 'FILTERS'] }) },
    settings: {
      ...page.settings,
      filters: { ...filters, ...page.settings?.['filters'] },
      display_setttings: { ...views, ...page.settings?.['display_setttings'] },
    },
  };
}

/** The name, the status, the required choices and a date; then further choices while there is room. */
function fittingFields({ core, unsearchable = [] }: AnyCollection, parentTable: string | undefined): string[] {
  const specs = Object.entries(core.fields ?? {}).filter(
    ([path, spec]) =>
      !NOT_SEARCHED.test(path) &&
      !(unsearchable as readonly string[]).includes(path) &&
      !(spec?.kind === 'reference' && spec.to === parentTable),
  ) as [string, FieldSpec][];
  const where = (test: (spec: FieldSpec, path: string) => unknown) =>
    specs.filter(([path, spec]) => test(spec, path)).map(([path]) => path);
  const isChoice = (spec: FieldSpec) => spec.kind === 'lookup' || (spec.kind === 'reference' && spec.copy);
  const [name = core.display] = where((spec, path) => isChoice(spec) && core.display.startsWith(`${path}.`));
  const [date = 'createdAt'] = core.period ? [core.period.start] : where(({ kind }) => kind.startsWith('date'));
  const choices = new Set([
    ...where((spec, path) => isChoice(spec) && path.endsWith('status') && !path.includes('.')),
    ...where((spec) => isChoice(spec) && spec.required === true),
    ...where((spec, path) => isChoice(spec) && !path.includes('.')),
  ]);
  const texts = where((spec, path) => spec.kind === 'text' && path !== name && core.search?.includes(path));
  return [...[...new Set([name, ...texts.slice(0, 1), ...choices])].slice(0, MOST_FIELDS - 1), date];
}

/** Whether all who see the page may ask for the pick list. */
function isPickable({ to, anyEnterprise }: ReferenceSpec, page: Page, areas: Areas): boolean {
  const { access, core, inside } = collectionOf(areas, to) ?? {};
  // The dialog takes an address with "assets" in it for a published file.
  if (!core || inside || anyEnterprise || to.includes('assets')) return false;
  const circles = [access?.read, access?.pick].map((circle) => CIRCLES.indexOf(circle));
  return Math.max(...circles, reachOf(pageNamed(areas, core.page)?.access)) >= reachOf(page.access);
}

type Control = [type: string, more?: Partial<AdvancedSearchConfig>];

function controlOf(field: string, { fields }: AnyCore, page: Page, areas: Areas): Control {
  const spec = fields?.[field];
  if (spec?.kind.startsWith('date') || field === 'createdAt' || field === 'updatedAt') return ['DATE'];
  if (spec?.kind === 'flag') return ['CHECKBOX'];
  if (spec?.kind === 'lookup') return ['MULTI_SELECT_FIELD', lookupSource(spec.type)];
  if (spec?.kind !== 'reference' || !isPickable(spec, page, areas)) return ['TEXT_FIELD'];
  return ['LIST_FIELD', { ...pickListSource(spec.view ?? spec.to), enable_field_search: true }];
}

/** The fields that a page's advanced search starts with. */
export function firstSearchFields(
  page: Page,
  areas: Areas,
  typeNamed: (name: string) => LookupRef,
): AdvancedSearchConfig[] {
  const listed = listedBy(page, areas);
  if (!listed) return [];
  const parent = pageNamed(areas, page.places.find(({ below }) => below)?.below);
  return (page.searchFields || fittingFields(listed, parent?.tables[0])).map((field, place) => {
    const [type, more] = controlOf(field, listed.core, page, areas);
    return {
      table_name: page.tables[0]!,
      field,
      label: firstLabelOf(field),
      field_type: typeNamed(type),
      ...more,
      display_sequence: place + 1,
      is_enabled: true,
    };
  });
}
