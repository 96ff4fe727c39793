/*
 * Lists enterprises beside one sport and switches that sport on or off for each of them. The rows
 * come from a special query on the sports managers, and each may carry the settings record that
 * ties its enterprise to the sport. The fetch turns that record into the flag the row shows, and
 * the switch uses the same record to decide between a patch and a create.
 */
import { inject } from '@angular/core';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { sportsManager, type SportEnterpriseRow } from '../../../domain/sports/teams/sports-manager.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import { actions, fixed, text } from '../../framework/columns/column.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';

type Row = SportEnterpriseRow & StoredRecord & { is_enabled?: boolean };

/** The other enterprises, each with a switch that takes the sport up for it or puts it aside. */
export const sportEnterprises = kind(core<Row>({ path: sportsManager.path, display: 'enterprise_name' }), {
  page: 'SPORTS_MANAGER',
  title: 'SPORT_PAGES.ENTERPRISES',
  base: '/sports/sports/:parentId/edit',
  parent: under(sport, { key: 'sport_id' }),
  module: 'sports',
  logAs: 'SportEditComponent',
  fields: {},
  actions: {
    CHECKBOX: {
      // The row is an enterprise, so its _id is not that of the settings, which are addressed by
      // manager._id. With a manager of _id 5 that is enabled, record 5 is patched to is_enabled
      // false. Without a manager there is nothing to patch, and a record is created for this
      // enterprise and the parent sport, with no top players.
      send({ _id, enterprise_name, short_name, sportsManagerObj: manager }, { parent }) {
        const managers = inject(Collections).of(sportsManager);
        const enterprise = { enterprise_id: _id, enterprise_name, short_name };
        return manager
          ? managers.patch(manager._id, { is_enabled: !manager.is_enabled, enterprise })
          : managers.create({ enterprise, sport_id: parent!._id, top_players: [] });
      },
      logAs: 'changeStatus',
    },
  },
  list: {
    columns: [
      fixed(text('enterprise_name', 'COMMON_PAGE_TITLES.ENTERPRISE')),
      fixed(text('short_name', 'ENTERPRISES.ENTERPRISE_SHORTNAME')),
      actions(),
    ],
    lines: ['enterprise_name', 'short_name'],
    empty: 'SPORT_PAGES.NO_ENTERPRISES',
    create: false,
    allEnterprises: true,
    // Both inject calls run before the first await suspends the function; after it the injection
    // context would be gone.
    async fetch({ query }) {
      const acting = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;
      const reply = await inject(Collections)
        .of(sportsManager)
        .special<ListReply<Row>>('enterprises', [['enterprise.enterprise_id', acting], ...query], true);
      const rows = reply.rows.map((row) => {
        // Only a settings record that is explicitly enabled counts, so a row without one gives
        // false and not undefined. The result goes out under both spellings, is_enabled and
        // isEnabled.
        const is_enabled = row.sportsManagerObj?.is_enabled === true;
        return { ...row, is_enabled, isEnabled: is_enabled };
      });
      return { ...reply, rows };
    },
  },
});
