/*
 * Publishes two files per language for each enterprise: the options of each lookup type that are
 * offered today, and the names of all codes, offered or not. Country lists are put in order by
 * inOrder on the way. Since the content depends on the day as well as on the records, a job calls
 * renewByDate, which looks for codes whose dates have come up and renews the files of their
 * owners. The day of the last check is kept in memory for each server.
 */
import { LANGUAGES, languageTag, textIn } from '../../../domain/admin/config/languages.ts';
import { isOfferedOn, lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { enterprise, mainAddress } from '../../../domain/admin/tenants/enterprise.ts';
import { job } from '../../engine/jobs/job.ts';
import { oncePer } from '../../engine/once-per.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { EVERY_ENTERPRISE } from '../../engine/publisher/publisher.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { sharedWithDisabled } from '../../engine/records/shared-records.ts';
import type { Server } from '../../engine/server.ts';

const DATES = ['start_date', 'end_date', 'enterprises.start_date', 'enterprises.end_date'];

/** The enterprise's own country is proposed first, then these two. The others follow the alphabet of each language. */
const BY_NAME = ['COUNTRIES', 'COUNTRY_CODES'];
/**
 * Relies on these two being the first options that arrive for either type.
 */
const PROPOSED = 2;

interface CountryOption {
  readonly NAME: string;
  /** The country's ISO code. */
  readonly description: string;
}

/**
 * Expects the options in stored order and leaves types other than the two country ones as they
 * are. With India and the United States proposed and Germany as own, the result is Germany, India,
 * United States, then the rest by name.
 */
function inOrder<O extends CountryOption>(type: string, options: readonly O[], language: string, own = '') {
  if (!BY_NAME.includes(type)) return options;
  const { compare } = new Intl.Collator(languageTag(language));
  // "+355 Albania" is compared as "Albania"; names without a dialling code stay whole.
  const nameOf = ({ NAME }: O) => NAME.replace(/^\+\d+ /, '');
  const others = options.slice(PROPOSED).toSorted((a, b) => compare(nameOf(a), nameOf(b)));
  // Without an own country nothing may match, not even an option whose description is empty.
  const isOwn = ({ description }: O) => !!own && description === own;
  // The sort is stable, so moving the own country to the front leaves the order of all others
  // intact.
  return [...options.slice(0, PROPOSED), ...others].toSorted((a, b) => Number(isOwn(b)) - Number(isOwn(a)));
}

const dayOf = (date: Date) => date.toISOString().slice(0, 10);

/** The files were last checked on this day. A start checks all dates, since some may have passed before it. */
const checkedOf = oncePer((_server: Server) => ({ on: '' }));

/** Codes become valid and expire without a change that would renew the files. */
export async function renewByDate(server: Server, now = new Date()): Promise<void> {
  const today = dayOf(now);
  const checked = checkedOf(server);
  if (today === checked.on) return;
  // An empty day means no check yet and leaves the range open at its start.
  const from = checked.on || undefined;
  // Checked on the 9th and run on the 10th, the range goes from the 9th to the 11th. It has to
  // reach back to the 9th because a code that ended on that day was still offered then and no
  // longer is.
  const to = dayOf(new Date(now.getTime() + 24 * 60 * 60 * 1000));
  const turned: Condition = { any: DATES.map((path) => ({ path, from, to })) };
  const codes = await server.read(server.itself, ({ records }) => records.find(lookupCode, turned));
  // Codes with enterprise id 0 are shared, so a turn in one of them concerns the files of every
  // enterprise.
  const owners = codes.map(({ enterprise }) => enterprise.enterprise_id || EVERY_ENTERPRISE);
  if (owners.length) await server.publisher.renew('lookup_codes', [...new Set(owners)]);
  // Noted only after the renewal, so that a failed run is repeated by the next one.
  checked.on = today;
}

export default [
  /** The options of every lookup type, and the names of all codes by their id. */
  publication('lookup_codes', {
    from: ['lookupcodes', 'lookuptypes'],
    async files(work, enterpriseId) {
      // Records keep a code that is no longer offered, and its name.
      const codes = await sharedWithDisabled(work.records, lookupCode, enterpriseId);
      const today = dayOf(work.now);
      const owner = await work.records.get(enterprise, enterpriseId);
      const countryId = owner && mainAddress(owner)?.country?.lookup_id;
      // The country is matched by its description, because the same country has a different id in
      // COUNTRIES and in COUNTRY_CODES.
      const country = codes.find(({ _id }) => _id === countryId)?.description;
      const offered = codes.filter((code) => isOfferedOn(today, code));
      return Object.fromEntries(
        LANGUAGES.flatMap(({ language_code }) => {
          const options = offered.map((code) => {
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
                description: textIn(code, 'description', language_code),
              },
            };
          });
          // Grouping keeps the order of the codes within a type, on which the proposed places in
          // inOrder depend.
          const byType = Map.groupBy(options, (entry) => entry.type);
          return [
            [
              `lookup_codes/list/${language_code}.json`,
              Object.fromEntries(
                [...byType].map(([type, entries]) => {
                  const ofType = entries.map(({ option }) => option);
                  return [type, inOrder(type, ofType, language_code, country)];
                }),
              ),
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
  }),
  job('lookup dates', 600, (server) => renewByDate(server)),
];
