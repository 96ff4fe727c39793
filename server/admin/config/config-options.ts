import { configOption } from '../../../domain/admin/config/config-option.ts';
import { syncSetting } from '../../../domain/admin/config/sync-setting.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { listRecords } from '../../engine/records/read-records.ts';
import { oversees } from '../../engine/records/where-caller.ts';
import { inCircle, isPlatform, membershipIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { checkCalled } from './called-addresses.ts';
import { checkSettings } from './check-settings.ts';
import { keepSecrets, openSettings, optionNamed, withoutSecrets } from './option-secrets.ts';

/** Whoever may open an option's settings page sees it whole. One that has none is the administrators'. */
async function seesWhole(work: Work, enterpriseId: number, name: string): Promise<boolean> {
  const page = optionNamed(work, name)?.page;
  if (!page) return inCircle(work.caller, 'admins', enterpriseId);
  return (
    (await work.server.rights.can(work.caller, page, 'VIEW', enterpriseId)) ||
    oversees(work, enterpriseId, page, 'VIEW')
  );
}

async function readableIn(work: Work, enterpriseId: number): Promise<Condition> {
  const there = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const [open, closed]: [string[], string[]] = [[], []];
  for (const { name, read } of work.server.areas.all('option')) {
    const isOpen = (read && inCircle(work.caller, read, enterpriseId)) || (await seesWhole(work, enterpriseId, name));
    (isOpen ? open : closed).push(name);
  }
  const named = (is: string[]): Condition => ({ path: 'configoption_name', is });
  return { all: [there, inCircle(work.caller, 'admins', enterpriseId) ? { not: named(closed) } : named(open)] };
}

export default collection(configOption, {
  scope: 'settings',
  upsertBy: ['configoption_name'],
  access: {
    read: 'guests',
    remove: 'nobody',
    fields: ['configoption_name', 'configoption_json', 'description', 'configoption_image_path'],
    create: 'admins',
    change({ work, enterpriseId, record: option }) {
      const page = optionNamed(work, option!.configoption_name)?.page;
      return page
        ? work.server.rights.can(work.caller, page, 'EDIT', enterpriseId)
        : inCircle(work.caller, 'admins', enterpriseId);
    },
  },
  visible: async ({ work }) =>
    isPlatform(work.caller)
      ? undefined
      : { any: await Promise.all([...work.caller.enterprises].map((id) => readableIn(work, id))) },
  filters: { configoption_name: ({ value: name }) => ({ path: 'configoption_name', is: name }) },
  reads: {
    list: {
      openTo: 'guests',
      run({ work, query }) {
        const asksForSync = query['configoption_name'] === configOptionNamesEnum.SYNC_SETTINGS;
        return listRecords(work.server.collection(asksForSync ? syncSetting.path : configOption.path)!, query, work);
      },
    },
  },
  pick: { fields: ['configoption_name', 'configoption_json', 'enterprise'] },
  async beforeWrite({ draft, work, before, enterpriseId }) {
    const { configoption_json: settings } = draft;
    const { core, listAs, secrets = [], called = [] } = optionNamed(work, (before ?? draft).configoption_name) ?? {};
    if (core?.changedBy?.(membershipIn(work.caller, enterpriseId)) === false) throw notAllowed();
    if (settings === undefined) return;
    if (core) {
      const held = (json: unknown) => (listAs ? { [listAs]: json } : (json ?? {}));
      const stored = before && held(withoutSecrets(before.configoption_json, secrets));
      await checkSettings(core, held(settings), stored, work);
    }
    const { signingKey, settings: own } = work.server;
    checkCalled(settings, before?.configoption_json, called, own.paymentOrigins);
    draft.configoption_json = keepSecrets(settings, before?.configoption_json, secrets, signingKey);
  },
  async present({ records: options, work }) {
    for (const option of options) {
      const { configoption_name: name, configoption_json: settings, enterprise } = option;
      option.configoption_json = (await seesWhole(work, enterprise.enterprise_id, name))
        ? withoutSecrets(settings, optionNamed(work, name)?.secrets)
        : openSettings(work, name, settings);
    }
  },
  // What readers are not shown of the settings can't be found out by filtering either.
  unsearchable: ['configoption_json'],
});
