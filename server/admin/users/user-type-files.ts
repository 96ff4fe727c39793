/*
 * Publishes the user types of an enterprise as two JSON files for each language. The types are
 * read once, with the disabled ones, and named anew in each language; the list file then groups
 * them by role, and the view file maps ids to names.
 */
import { LANGUAGES, textIn } from '../../../domain/admin/config/languages.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { sharedWithDisabled } from '../../engine/records/shared-records.ts';

/** The enabled user types of each role, and the names of all types by their id. */
export default publication('user_types', {
  from: ['usertypes'],
  async files(work, enterpriseId) {
    const types = await sharedWithDisabled(work.records, userType, enterpriseId);
    return Object.fromEntries(
      LANGUAGES.flatMap(({ language_code }) => {
        const named = types.map((type) => {
          const name = textIn(type, 'user_type_display_name', language_code);
          return {
            role: type.user_role.lookup_name,
            id: type._id,
            isEnabled: type.is_enabled !== false,
            name,
            entry: {
              ID: type._id,
              NAME: name,
              _id: type._id,
              user_type_id: type._id,
              user_type_name: type.user_type_name,
              user_type_display_name: name,
            },
          };
        });
        // Disabled types drop out here but stay in the view file, so a record that still carries
        // one can show its name. A role whose types are all disabled gets no key.
        const byRole = Map.groupBy(
          named.filter(({ isEnabled }) => isEnabled),
          (type) => type.role,
        );
        return [
          [
            `user_types/list/${language_code}.json`,
            Object.fromEntries([...byRole].map(([role, entries]) => [role, entries.map(({ entry }) => entry)])),
          ],
          [
            `user_types/view/${language_code}.json`,
            Object.fromEntries(named.map(({ id, name }) => [id, { user_type_display_name: name }])),
          ],
        ];
      }),
    );
  },
});
