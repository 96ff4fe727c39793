/*
 * Keeps the platform's page definitions and passes each change on to the module settings made from
 * them. Before a write the draft is checked and its switches are filled in; after it,
 * followInSettings inserts the settings of a new page or updates those of an existing one with the
 * differences. Routes are updated only when an existing page's routing has changed.
 */
import { moduleSettings, SETTINGS_GROUPS } from '../../../domain/admin/config/module-settings.ts';
import {
  type ApplicationPageDefinition,
  FIRST_SWITCHES,
  type Flags,
  pageDefinition,
  settingsOf,
} from '../../../domain/admin/config/page-definition.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { changesOf } from '../../engine/declared/declared-records.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { updateRoutes } from '../../engine/pages/register-menus.ts';
import { collection } from '../../engine/records/collection.ts';
import type { AfterWrite } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';

const tablesOf = ({ server }: Work): string[] =>
  [...server.areas.all('collection'), ...server.areas.all('view').map((view) => view.collection)]
    .map(({ core, servedAs }) => servedAs ?? core.path)
    .sort();

/**
 * The result has exactly the names in `flags`. With flags {a: true, b: false} and sent {a: false,
 * c: true} it is {a: false, b: false}: unknown names are dropped, and missing or non-boolean ones
 * keep their value.
 */
const flipped = (flags: Flags, sent: Flags | undefined): Flags =>
  Object.fromEntries(
    Object.entries(flags).map(([name, on]) => [name, typeof sent?.[name] === 'boolean' ? sent[name] : on]),
  );

/** A changed definition reaches the enterprises as a new version of the code does: what they have set themselves stays. */
async function followInSettings({ record: page, work, before }: AfterWrite<ApplicationPageDefinition>) {
  if (!before)
    return void (await work.records.insert(moduleSettings, { ...settingsOf(page), enterprise: page.enterprise }));
  // The settings are found by the page's own _id, so both records have to share it.
  const stored = await work.records.hold(moduleSettings, page._id);
  const changes = changesOf({ ...stored }, settingsOf(before), settingsOf(page));
  if (Object.keys(changes).length) await work.records.update(moduleSettings, page._id, changes);
  if (page.page_routing !== before.page_routing) await updateRoutes(work);
}

export default collection(pageDefinition, {
  scope: 'platform',
  access: { remove: 'nobody' },
  sort: 'page_display_name$1',
  defaults: () => ({ underlying_tables: [], language_translations: [] }),
  beforeWrite({ draft, work, before }) {
    // The id comes from the name at creation only; a later change of name leaves it as it is.
    if (!before) draft._id = pageIdOf(draft.page_name as PageKind);
    // A route sent for a built-in page is dropped silently, not refused.
    if (before?.is_built_in) delete draft.page_routing;
    // Tables that the definition already names stay valid even if no collection serves them now,
    // so it can still be saved.
    const tables = [...tablesOf(work), ...(before?.underlying_tables ?? []).map(({ name }) => name)];
    if (draft.underlying_tables?.some(({ name }) => !tables.includes(name))) throw notValid('underlying_tables');
    for (const group of SETTINGS_GROUPS) draft[group] = flipped((before ?? FIRST_SWITCHES)[group], draft[group]);
    // An empty list is truthy and clears the translations; only a missing or null one falls back
    // to the stored ones.
    draft.language_translations ||= before?.language_translations ?? [];
  },
  afterWrite: followInSettings,
  reads: {
    tables: { right: 'VIEW', run: async ({ work }) => tablesOf(work).map((name) => ({ ID: name, NAME: name })) },
  },
});
