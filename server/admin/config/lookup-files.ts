import { LANGUAGES, textIn } from '../../../domain/admin/config/languages.ts';
import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';

/** The options of every lookup type, and the names of all codes by their id. */
export default publication('lookup_codes', {
  from: ['lookupcodes', 'lookuptypes'],
  async files(work, enterpriseId) {
    const codes = await sharedRecords(work.records, lookupCode, enterpriseId);
    const now = work.now.toISOString();
    const valid = codes.filter(
      (code) => !(code.start_date && code.start_date > now) && !(code.end_date && code.end_date < now),
    );
    return Object.fromEntries(
      LANGUAGES.flatMap(({ language_code }) => {
        const options = valid.map((code) => {
          const name = textIn(code, 'lookup_display_name', language_code);
          return {
            type: code.lookupType.lookup_type_name,
            option: {
              ID: code._id,
              NAME: name,
              _id: code._id,
              lookup_id: code._id,
              lookup_name: code.lookup_name,
              lookup_display_name: name,
              description: code.description ?? '',
            },
          };
        });
        const byType = Map.groupBy(options, (entry) => entry.type);
        return [
          [
            `lookup_codes/list/${language_code}.json`,
            Object.fromEntries([...byType].map(([type, entries]) => [type, entries.map((entry) => entry.option)])),
          ],
          [
            `lookup_codes/view/${language_code}.json`,
            Object.fromEntries(
              codes.map((code) => [
                code._id,
                { lookup_display_name: textIn(code, 'lookup_display_name', language_code) },
              ]),
            ),
          ],
        ];
      }),
    );
  },
});
