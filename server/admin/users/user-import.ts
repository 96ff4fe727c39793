import { isDeepStrictEqual } from 'node:util';
import { LANGUAGES, textIn, textsOf } from '../../../domain/admin/config/languages.ts';
import { isGivenRole } from '../../../domain/admin/users/roles.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { type ManagedProfile, userProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType, type UserType } from '../../../domain/admin/users/user-type.ts';
import { textKeyOf } from '../../../domain/records/named-text.ts';
import { sport, SPORT_TEXTS, type Sport } from '../../../domain/sports/teams/sport.ts';
import { appText } from '../../engine/http/app-texts.ts';
import { badRequest, notAllowed } from '../../engine/http/refusal.ts';
import type { ImportOptions } from '../../engine/records/collection.ts';
import type { Complete } from '../../engine/records/hooks.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import { isActive } from '../../engine/session/sessions.ts';

const namesIn = (cell: unknown) =>
  String(cell ?? '')
    .split(',')
    .map((name) => name.trim())
    .filter(Boolean);

/** The records that a cell names by any of their names. The first one is offered where there is no such record. */
const named = <T>(cell: unknown, known: readonly T[], namesOf: (one: T) => string[], field: string): T[] => [
  ...new Set(
    namesIn(cell).map((name) => {
      const found = known.find((one) => namesOf(one).some((text) => text.toLowerCase() === name.toLowerCase()));
      if (found) return found;
      const names = known.map((one) => namesOf(one)[0]).join(', ');
      throw badRequest(`Not a value of ${field}: ${name}. Choose from ${names}`, {
        text: 'IMPORTS.NOT_A_CHOICE',
        values: { field, value: name, names },
      });
    }),
  ),
];

const TYPE_NAME = 'user_type_display_name';
const typeNames = (language: string) => (one: UserType) => [
  textIn(one, TYPE_NAME, language),
  one.user_type_name,
  ...textsOf(one, TYPE_NAME),
];

/** What the app calls a sport: first in the importer's language, then in all. */
async function sportNames({ display_name, sport_name }: Sport, { work, language }: Complete<Row>): Promise<string[]> {
  const { clientFolder } = work.server.settings;
  const codes = [language, ...LANGUAGES.map(({ language_code }) => language_code)];
  const text = `${SPORT_TEXTS}.${textKeyOf(display_name)}`;
  const names = await Promise.all(codes.map((code) => appText({ text }, clientFolder, code)));
  return [...names.flatMap((name) => name ?? []), display_name, sport_name];
}

const MOST_NAMED = 5;

type Row = ManagedProfile & { user_type?: string; sport?: string };

async function nameTypes(cell: unknown, { draft, work: { records }, language }: Complete<Row>): Promise<void> {
  const known = await sharedRecords(records, userType, draft.enterprise!.enterprise_id);
  const types = named(cell, known, typeNames(language), 'user_type');
  draft.user_types = types.map(({ _id }) => ({ user_type_id: _id }));
}
/**
 * One person a row. `user_type` and `sport` hold names with commas between. A newcomer without a type gets that of the
 * page. A type implies the role, and a sport without either makes an athlete. Of people who are there already only the
 * sports are changed.
 */
export const userImport: ImportOptions<Row> = {
  key: ['user_account'],
  columns: [
    'user_account',
    'f_name',
    'l_name',
    'email',
    'user_role',
    'user_type',
    'gender',
    'date_of_birth',
    'alternative_phone',
    'sport',
  ],
  async complete(row) {
    const { draft, work } = row;
    if (draft.sport) {
      const is = [0, draft.enterprise!.enterprise_id];
      const known = await work.records.find(sport, { path: 'enterprise.enterprise_id', is });
      const names = new Map(await Promise.all(known.map(async (one) => [one, await sportNames(one, row)] as const)));
      const sports = named(draft.sport, known, (one) => names.get(one)!, 'sport');
      draft.sports = sports.map(({ _id }) => ({ sport_id: _id }));
    }
    if (draft.user_type) await nameTypes(draft.user_type, row);
  },
  async completeNew(row) {
    const { draft, work } = row;
    const implied = row.page ?? (draft.sport && !draft.user_role ? 'ATHLETES' : undefined);
    if (!draft.user_type && implied) await nameTypes(implied, row);
    const [first] = draft.user_types ?? [];
    if (!first) return;
    const role = (await work.records.get(userType, first.user_type_id!))?.user_role;
    draft.user_role ??= role;
    // Whoever is given another role is none of the page's people.
    if (!draft.user_type && draft.user_role?.lookup_name !== role?.lookup_name) draft.user_types = [];
  },
  // Whoever is called otherwise isn't the person whose user name it is.
  renew({ draft, stored }) {
    const isSame = (['f_name', 'l_name'] as const).every(
      (name) => draft[name]?.trim().toLowerCase() === stored[name]?.toLowerCase(),
    );
    if (!isSame) return undefined;
    // Either they are back, which takes an activation, or a namesake needs a user name of their own.
    if (!isActive(stored)) throw notAllowed('This account is not active', 'IMPORTS.INACTIVE_ACCOUNT');
    const idsOf = ({ sports = [] }: Partial<Row>) => sports.map(({ sport_id }) => sport_id).sort();
    return draft.sports && !isDeepStrictEqual(idsOf(draft), idsOf(stored)) ? { sports: draft.sports } : {};
  },
  proposes: { user_role: isGivenRole },
  // Families share one, but so does a row that was copied and not changed.
  async remark({ draft: { email, enterprise }, work: { records } }) {
    const accounts = email ? await records.find(userAccount, { path: 'email', is: email }, { limit: MOST_NAMED }) : [];
    const same = await records.find(userProfile, {
      all: [
        { path: 'enterprise.enterprise_id', is: enterprise!.enterprise_id },
        { path: 'user_id', is: accounts.map(({ _id }) => _id) },
      ],
    });
    const names = same.map(({ f_name, l_name }) => `${f_name} ${l_name}`).join(', ');
    return names
      ? { text: 'IMPORTS.SAME_ADDRESS', values: { names }, message: `Same e-mail address: ${names}` }
      : undefined;
  },
};
