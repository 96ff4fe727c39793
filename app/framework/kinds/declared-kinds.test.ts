/*
 * Checks each declared kind against what it depends on: the app's routes, the server's collections
 * and pages, the core's writable names and the English texts. The kinds are not listed by hand but
 * gathered from the route data, so loading the routes, the server areas and the texts comes first,
 * at module level. Each kind then runs through one test that mostly compares lists of offending
 * names with an empty list, so that a failure shows the names.
 */
import { join } from 'node:path';
import type { Route, Routes } from '@angular/router';
import { expect, test } from 'vitest';
import { textsByLanguage } from '../../../scripts/generate-assets.ts';
import { loadAreas } from '../../../server/engine/areas.ts';
import { writableMembers, writableNames } from '../../../domain/records/declared-names.ts';
import { routes } from '../../routes.ts';
import { ColumnHeader } from '../columns/column-header.ts';
import { columnsOf } from '../lists/list-columns.ts';
import { TestBed } from '@angular/core/testing';
import type { KindEntry } from '../forms/form-declaration.ts';
import { storedId } from '../forms/stored-choice.ts';
import type { Kind } from './kind.ts';
import { pathOf } from './paths.ts';

type AnyKind = Kind<Record<string, unknown>>;

const load = async ({ loadChildren }: Route) => ((await loadChildren?.()) ?? []) as Routes;
/**
 * Puts a route before its children and its lazily loaded ones, at any depth. Paths are not joined
 * with their parents', so a page's whole address has to stand on one route.
 */
const flat = async (list: Routes): Promise<Route[]> =>
  (
    await Promise.all(
      list.map(async (route) => [route, ...(await flat(route.children ?? [])), ...(await flat(await load(route)))]),
    )
  ).flat();

/**
 * Awaited here because `test.each` needs the kinds when the tests are registered.
 */
const all = await flat(routes);
// Pages without a kind of their own may name only the page whose menu entry they mark.
const named = all.flatMap(({ data }) => (data?.['kind'] as AnyKind | undefined) ?? []);
/**
 * The set keeps a kind that several routes share from being tested more than once.
 */
const kinds = [...new Set(named)].filter((kind) => kind.core).map((kind) => [kind.base, kind] as const);
const server = await loadAreas(join(import.meta.dirname, '../../../server'), []);
const texts = (await textsByLanguage()).get('en')!;
const columns = TestBed.inject(ColumnHeader);

/** A choice as lists of pages, tables and lookup types offer it. */
const OPTION = { ID: 7, NAME: 'X', lookup_type_name: 'X', module: { page_id: 7, page_name: 'X' } };

/**
 * Walks a dotted key through the nested texts. A key that ends at a group fails as a missing one
 * does, since only a string counts.
 */
const has = (key: string) =>
  typeof key
    .split('.')
    .reduce<unknown>((group, name) => (group as Record<string, unknown> | undefined)?.[name], texts) === 'string';

// Without this, routes that fail to yield kinds would leave `test.each` empty and nothing would
// fail.
test('all areas declare their kinds', () => expect(kinds.length).toBeGreaterThan(5));

test.each(kinds)('%s holds together', (_base, kind) => {
  // A link that names the selected enterprise may lead to a page that is mounted under enterprises.
  const alike = (path = '') => path.split('?')[0]!.replace(':enterpriseId', ':parentId');
  const paths = new Set(all.map((route) => alike(route.path)));
  const fields = kind.fields as Readonly<Record<string, KindEntry>>;

  // Whatever the pages lead to is there.
  const modes = [
    'list',
    ...(['create', 'edit', 'view', 'status'] as const).filter(
      (mode) => kind[mode] || (mode === 'edit' && kind.actions?.['EDIT']),
    ),
  ] as const;
  for (const mode of modes) expect(paths, mode).toContain(alike(pathOf(kind, mode, ':id').slice(1)));

  // The server keeps the records, knows the page, and its menus open the list.
  expect(
    [...server.all('collection'), ...server.all('view').map((view) => view.collection)].map(
      ({ core, servedAs }) => servedAs ?? core.path,
    ),
  ).toContain(kind.core.path);
  const page = server.all('page').find((one) => one.page === kind.page);
  expect(page?.tables).toContain(kind.core.path);
  expect(page?.route).toBe(pathOf(kind, 'list', ':id', ':id'));
  expect(Object.values(page?.access ?? {}).flat()).toContain('VIEW');

  // Undeclared fields are dropped from bodies, so a form that asks for one would lose what was typed.
  const taken = writableNames(kind.core);
  // Keeps the fields whose own name goes into a body: at least one of the kind's create and edit
  // forms must show the field without fixing it. One with `in: ['create']` and `fixed: ['create']`
  // is left out.
  const sent = Object.entries(fields).filter(
    ([name, entry]) =>
      !name.startsWith('$') &&
      !('block' in entry) &&
      !('sendAs' in entry) &&
      !('send' in entry) &&
      !('derive' in entry) &&
      !kind.core.numbered?.[name as never] &&
      !('control' in entry && (entry.control === 'shown' || entry.locked === true)) &&
      ['create', 'edit'].some(
        (mode) =>
          kind[mode as 'create'] &&
          (entry.in?.includes(mode as 'create') ?? true) &&
          !('fixed' in entry && entry.fixed?.includes(mode as 'create')),
      ),
  );
  // An action counts as a plain switch when it is declared with no handler of its own: `ACTIVATE:
  // {}` does, while a missing one falls back to `run: true` and does not.
  const switches = ['ACTIVATE', 'INACTIVATE', 'CHECKBOX', 'CHECKBOX2'].some((name) => {
    const { send, action, run, go } = kind.actions?.[name] ?? { run: true };
    return !send && !action && !run && !go;
  });
  const { reasons, body } = kind.status ?? {};
  // A status with its own `body` names its members itself, so there are no standard names to
  // check.
  const switched = !kind.status
    ? ['is_enabled']
    : body
      ? []
      : ['status', ...(reasons ? ['reason_activate', 'reason_inactivate'] : [])];
  // Only the first step is checked here: `a.b` asks for `a`, and the deeper steps follow below.
  const asked = [...sent.map(([name]) => name.split('.')[0]!), ...(switches ? switched : [])];
  expect(asked.filter((name) => name !== 'enterprise' && !taken.has(name))).toEqual([]);
  const members = writableMembers(kind.core.fields ?? {});
  const isDropped = (path: string) =>
    path.split('.').some((name, depth, steps) => {
      // For `a.b.c` this looks up the members of the root, then of `a`, then of `a.b`. A prefix
      // with no entry restricts nothing.
      const inside = members.get(steps.slice(0, depth).join('.'));
      return inside && !inside.has(name);
    });
  expect(sent.map(([name]) => name).filter(isDropped)).toEqual([]);
  // A choice that comes back without its id would look empty, and have to be made again.
  const forgotten = sent.filter(([name, entry]) => {
    // Only members declared below the field are kept from the sample choice: for `unit`, a
    // declared `unit.ID` keeps `ID`. The id must still be found in what remains.
    const inside = Object.keys(kind.core.fields ?? {}).filter((path) => path.startsWith(`${name}.`));
    if (!inside.length || !('store' in entry) || typeof entry.store !== 'function') return false;
    const stored = entry.store(OPTION) as Record<string, unknown>;
    return (
      storedId(
        Object.fromEntries(inside.map((path) => [path.slice(name.length + 1), stored[path.slice(name.length + 1)]])),
      ) === undefined
    );
  });
  expect(forgotten.map(([name]) => name)).toEqual([]);

  const listed = kind.list ? columnsOf(kind.list.columns, kind.core, columns).flat() : [];
  // Tabs that bring their own query need no counterpart in the core.
  const tabNames = (kind.list?.tabs ?? []).flatMap(({ name, query }) => (query ? [] : [name]));
  expect(Object.keys(kind.core.tabs ?? {})).toEqual(expect.arrayContaining(tabNames));
  if (kind.list?.calendar) expect(kind.core.period).toBeDefined();
  for (const { order = [] } of [kind.create ?? {}, kind.edit ?? {}])
    for (const name of order.filter((check) => typeof check === 'string')) expect(Object.keys(fields)).toContain(name);

  // Gathers the text keys that the kind's pages name, including column headers and tile totals;
  // empty headers are skipped.
  const keys = [
    kind.title,
    ...Object.values(fields).flatMap((entry) =>
      ['label' in entry ? entry.label : entry.title, entry.section].filter((key) => key !== undefined),
    ),
    ...(kind.list?.tabs ?? []).map(({ label }) => label),
    ...Object.values(kind.list?.header ?? {}).map(({ label }) => label),
    ...listed.flatMap(({ header }) => header || []),
    ...Object.keys((kind.list?.tiles && kind.core.tiles) || {}).map((field) => `COMMON_TOTALS.${field}`),
  ];
  expect(keys.filter((key) => !has(key))).toEqual([]);
});
