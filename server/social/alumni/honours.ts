import type { UserAttribute } from '../../../domain/admin/users/user-attribute.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { distinction, holderIs, HONOURS, rank, type HonoursPage } from '../../../domain/social/alumni/honours.ts';
import { badRequest, missing, notValid, Refusal } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { BeforeWrite, Complete } from '../../engine/records/hooks.ts';
import { whereCallerCan } from '../../engine/records/where-caller.ts';
import { postPeople } from '../posts/post-replies.ts';

/** A row of a workbook names the person by account and has a single value. */
type Honour = UserAttribute & { user_account?: string; attribute_value?: string | number };

const NAMES: readonly string[] = Object.values(HONOURS);

async function fromWorkbook({ draft, work }: Complete<Honour>): Promise<void> {
  const { user_account, attribute_value, attribute_name = HONOURS.RANKERS } = draft;
  if (!user_account) throw missing('user_account');
  if (attribute_value === undefined) throw missing('attribute_value');
  const profile = await work.records.first(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: draft.enterprise!.enterprise_id },
      { path: 'user_account', is: String(user_account).trim() },
    ],
  });
  if (!profile)
    throw badRequest(`Nobody here has the account ${user_account}`, {
      text: 'IMPORTS.NO_ACCOUNT',
      values: { value: String(user_account) },
    });
  const person = { user_profile_id: profile._id };
  delete draft.user_account;
  delete draft.attribute_value;
  Object.assign(draft, { attribute_name, attribute_values: [attribute_value], user_profile: person, userdata: person });
}

/** Imports report the sentence. */
const wrong = (field: string, message: string, text: string) => new Refusal(400, message, { text, field });

function checkHonour({ draft, before }: BeforeWrite<Honour>): void {
  const { attribute_name = '', attribute_values: [value] = [], user_profile, userdata } = { ...before, ...draft };
  if (!NAMES.includes(attribute_name))
    throw wrong('attribute_name', `The attribute must be ${NAMES.join(' or ')}`, 'ALUMNI.NOT_AN_HONOUR');
  if (user_profile?.user_profile_id !== userdata?.user_profile_id) throw notValid('userdata');
  if (attribute_name === HONOURS.RANKERS && !/^[1-9]\d*$/.test(String(value)))
    throw wrong('attribute_values', 'A rank is a whole number from 1 on', 'ALUMNI.NOT_A_RANK');
}

const withStatus = (is: string) => () => ({ path: 'userdata.status.lookup_name', is });

/** One collection serves both lists, so it counts the tiles of both. Writing takes the rights of the rankers' page. */
export default collection<Honour>(
  {
    ...rank,
    tiles: { ...distinction.tiles, ...rank.tiles, ACTIVE: holderIs('ACTIVE'), INACTIVE: holderIs('INACTIVE') },
  },
  {
    access: { read: 'external' },
    // People's other attributes are private.
    async visible({ work }) {
      const any: Condition[] = [];
      for (const [page, is] of Object.entries(HONOURS))
        any.push({ all: [{ path: 'attribute_name', is }, await whereCallerCan(work, page as HonoursPage, 'VIEW')] });
      return { any };
    },
    sort: 'attribute_values.0$1',
    sortAs: { imageName: 'user_profile.l_name' },
    filters: {
      attribute_name: ({ value: is }) => ({ path: 'attribute_name', is }),
      ACTIVE: withStatus('ACTIVE'),
      INACTIVE: withStatus('INACTIVE'),
    },
    upsertBy: ['user_profile.user_profile_id', 'attribute_name'],
    beforeWrite: checkHonour,
    async present({ records: rows, work }) {
      const people = await postPeople(
        work,
        rows.map((row) => row.user_profile.user_profile_id),
      );
      for (const { user_profile } of rows) {
        const { user_image_path, user_image_name } = people.get(user_profile.user_profile_id) ?? {};
        Object.assign(user_profile, { user_image_path, user_image_name });
      }
    },
    import: {
      key: ['user_account'],
      columns: ['user_account', 'attribute_value', 'attribute_name'],
      example: { attribute_value: 1, attribute_name: HONOURS.RANKERS },
      complete: fromWorkbook,
    },
  },
);
