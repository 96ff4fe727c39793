import { configOption } from '../../../domain/admin/config/config-option.ts';
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { standardEntries, type ProfileViewEntry } from '../../../domain/social/profiles/profile-sections.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import { mayActIn } from '../../engine/session/caller.ts';

/** The enterprise's profile view settings, which hold for all its people; the standard ones while it has none. */
export default route('GET', 'api/v1/profileviewconfigurations', {
  async handle(work, { query }) {
    const { enterprise_id } = await enterpriseOf(work, query['enterprise.enterprise_id']);
    if (!mayActIn(work.caller, enterprise_id)) throw notAllowed();
    const option = await work.records.first(configOption, {
      all: [
        { path: 'enterprise.enterprise_id', is: enterprise_id },
        { path: 'configoption_name', is: configOptionNamesEnum.profileViewSettings },
      ],
    });
    const stored = Array.isArray(option?.configoption_json) ? (option.configoption_json as ProfileViewEntry[]) : [];
    // Every enterprise starts with an empty list, which differs from one that was emptied.
    const isSet = stored.length > 0 || option?.updatedAt !== option?.createdAt;
    const entries = isSet ? stored : standardEntries();
    const rows = entries.filter(({ is_enabled }) => is_enabled || query['is_enabled'] !== 'true');
    return { rows, totalCount: rows.length, pages: 1 };
  },
});
