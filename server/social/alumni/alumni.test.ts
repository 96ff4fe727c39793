import { expect, it } from 'vitest';
import type { UserAttribute } from '../../../domain/admin/users/user-attribute.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { Teacher } from '../../../domain/social/alumni/teacher.ts';
import { readWorkbook, writeWorkbook, type Cell } from '../../engine/reports/workbooks.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, member] = await Promise.all([server.signIn('ridge.admin'), server.signIn('ridge.athlete')]);

async function workbook(pageName: string, header: string[], rows: Cell[][]) {
  const file = Uint8Array.from(await writeWorkbook('Rows', { header, rows }));
  return admin.form(['importsData', { pageName }], ['excelFile', 'rows.xlsx', file]);
}
async function resultsOf(path: string, form: FormData) {
  const { fileName } = await admin.post<{ fileName: string }>(path, form);
  const reply = await fetch(`${server.address}static/${fileName}`, { headers: { token: admin.token! } });
  return (await readWorkbook(Buffer.from(await reply.arrayBuffer()))).rows.map((row) => row.at(-1));
}
const rankers = (query = '') => member.list<UserAttribute>(`userattributes?attribute_name=RANK_NUMBER${query}`);

it('imports ranks, replaces a known one, and says why a row is refused', async () => {
  const form = await workbook(
    'userattributes',
    ['user_account', 'attribute_value', 'attribute_name'],
    [
      ['isla.murray', 6],
      ['hana.sato', 9],
      ['kofi.mensah', 7],
      ['leo.martins', 'first'],
      ['leo.martins'],
      ['leo.martins', 'Aravalli', 'HOUSE'],
    ],
  );
  expect((await member.ask('POST', 'userattributes/import', form)).status).toBe(403);
  expect(await resultsOf('userattributes/import', form)).toEqual([
    'Created',
    'Created',
    'Refused: Nobody here has the account kofi.mensah',
    'Refused: A rank is a whole number from 1 on',
    'Refused: Missing: attribute_value',
    'Refused: The attribute must be DISTINCTION or RANK_NUMBER',
  ]);
  expect((await rankers('&search=Sato')).rows).toMatchObject([{ attribute_values: [9] }]);
  expect((await rankers()).stats).toMatchObject({ TOTAL_RANKERS: 6, TOTAL_RANKERS_INACTIVE: 0 });
});

it('follows the holders’ status, and keeps other attributes private', async () => {
  const maya = await server.signIn('ridge.member');
  const [own] = (await maya.list('userprofiles?enterprise.enterprise_id=1')).rows;
  const { USER_STATUSES } = await maya.get<{ USER_STATUSES: LookupRef[] }>(
    '/assets/enterprises/1/lookup_codes/list/en.json',
  );
  await maya.ask('PATCH', `userprofiles/${own!._id}`, {
    status: USER_STATUSES.find(({ lookup_name }) => lookup_name === 'INACTIVE'),
    unSubscribe: true,
  });
  for (const query of ['&condition=INACTIVE', '&INACTIVE=true', '&condition=TOTAL_RANKERS_INACTIVE'])
    expect((await rankers(query)).rows).toMatchObject([{ user_profile: { f_name: 'Maya' } }]);
  expect((await member.list('userattributes?attribute_name=HOUSE')).rows).toEqual([]);
});

it('imports teachers with their addresses, and keeps one address primary', async () => {
  const address = ['address_line1', 'city', 'country', 'ZIP'].map((name) => `address.${name}`);
  const form = await workbook(
    'teachers',
    ['teacher_name', 'f_name', 'l_name', ...address],
    [
      ['Ms Rao', 'Indu', 'Rao', '1 Lake Road', 'Bengaluru', 'India', 560001],
      ['Ms Rao', 'Indu', 'Rao', '2 Hill Road', 'Mysuru', 'India', 570001],
      ['Mr Homeless', 'No', 'Address'],
      ['Mr Far', 'Far', 'Away', '3 Sea Road', 'Poseidonis', 'Atlantis', 1],
      ['Dr Grace Liu', 'Grace', 'Liu', '30 Infantry Road', 'Bengaluru', 'India', 560001],
    ],
  );
  expect(await resultsOf('importsdataapi', form)).toEqual([
    'Created',
    'Created',
    'Refused: A teacher needs one primary address',
    'Refused: Not a value of address.country: Atlantis',
    'Refused: The record exists already',
  ]);
  const [rao] = (await admin.list<Teacher>('teachers?search=Indu')).rows;
  expect(rao).toMatchObject({ status: { lookup_name: 'ACTIVE' }, address: [{ primary: true }, { primary: false }] });
  expect((await admin.ask('PUT', `teachers/${rao!._id}`, { address: rao!.address.slice(1) })).status).toBe(400);
});
