import { expect, test } from 'vitest';
import type { CrmAccount } from '../../../domain/crm/sales/crm-account.ts';
import type { CrmSalesRep } from '../../../domain/crm/sales/crm-sales-rep.ts';
import type { CrmOpportunity, CrmQuote } from '../../../domain/crm/sales/deals.ts';
import type { ServerError } from '../../../domain/records/list-reply.ts';
import { type Cell, readWorkbook, writeWorkbook } from '../../engine/reports/workbooks.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, stranger] = await Promise.all([server.signIn('harbour.admin'), server.signIn('ridge.admin')]);

const rowsOf = async <T>(path: string, query = '', who = admin) =>
  (await who.list<T>(`${path}?type=list&${query}`)).rows;
const find = async <T>(path: string, search: string, who = admin) =>
  (await rowsOf<T>(path, `search=${search}`, who))[0]!;
const marco = await find<CrmSalesRep>('crmsalesreps', 'Marco');
const docking = await find<CrmOpportunity>('crmopportunities', 'docking');

async function workbook(fileName: string) {
  const reply = await fetch(`${server.address}static/${encodeURIComponent(fileName)}`, {
    headers: { token: admin.token! },
  });
  return (await readWorkbook(Buffer.from(await reply.arrayBuffer()))).rows;
}
async function imported(pageName: string, records: Record<string, Cell>[], how = {}) {
  const header = Object.keys(records[0]!);
  const rows = records.map((record) => header.map((name) => record[name]));
  const file = Uint8Array.from(await writeWorkbook('Rows', { header, rows }));
  const form = admin.form(['importsData', { enterpriseId: 3, pageName, ...how }], ['excelFile', 'rows.xlsx', file]);
  const { fileName } = await admin.post<{ fileName: string }>('importsdataapi', form);
  return (await workbook(fileName)).map((row) => row.at(-1));
}

test('lists below an account and below a sales representative hold their records only', async () => {
  const names = async (path: string, query: string) =>
    (await rowsOf<CrmQuote>(path, query)).map((one) => one.account_details.account_short_name);
  expect(await names('crmquotes', `account_details.account_id=${docking.account_details.account_id}`)).toEqual([
    'Nordlicht',
    'Nordlicht',
  ]);
  const ofMarco = `sales_rep.sales_rep_id=${marco._id}`;
  expect((await names('crmopportunities', ofMarco)).toSorted()).toEqual(['Nordlicht', 'Nordlicht', 'Towage']);
  expect(await rowsOf('crmaccounts', ofMarco)).toHaveLength(2);
});

test('the users report finds the people who are sales representatives', async () => {
  const { body } = await admin.ask('GET', 'crmusers?type=report&search=&salesrep=true');
  const rows = await workbook((body as { fileName: string }).fileName);
  expect(rows.map(([first]) => String(first)).toSorted()).toEqual(['Ingrid', 'Marco']);
});

test('a sales representative keeps employee and history, and lists show the last profile', async () => {
  const [first, last] = marco.sales_profile;
  const put = (body: object) => admin.ask('PUT', `crmsalesreps/${marco._id}`, body);
  for (const body of [
    { sales_profile: [last] },
    { sales_profile: [first, last, { ...last, _id: undefined }] },
    { work_resourse: first!.manager },
  ])
    expect((await put(body)).status).toBeGreaterThanOrEqual(400);

  const sales_profile = [first, { ...last, status: first!.status }];
  expect((await put({ sales_profile, current_profile: first })).status).toBe(200);
  const [listed] = await rowsOf<CrmSalesRep>('crmsalesreps', 'search=Marco&sort=sales_profile.manager$1');
  expect(listed).toMatchObject({
    work_resourse: { work_resource_name: 'Marco Bianchi', email: expect.stringContaining('@') },
    current_profile: {
      manager: { work_resource_name: 'Nadia Brandt' },
      status: { lookup_name: 'INACTIVE' },
      last_updated_by: { l_name: 'Keller' },
    },
  });
  expect(await admin.get('crmsalesreps?type=drop&search=Marco')).toEqual([]);
});

test('an account is related to others only', async () => {
  const { _id } = await find<CrmAccount>('crmaccounts', 'Lighthouse');
  const relate = async (related_account_id: number) =>
    (await admin.ask('PUT', `crmaccounts/${_id}`, { relationships: [{ related_account_id }] })).status;
  expect([await relate(_id), await relate(docking.account_details.account_id)]).toEqual([400, 200]);
});

const [rep] = docking.sales_rep;
const foreignRep = await find<CrmSalesRep>('crmsalesreps', 'Owen', stranger);
const period = (from_date: string, to_date: string) => ({ sales_rep: [{ ...rep, from_date, to_date }] });
test.each([
  ['no contact', { contact_details: [] }, false],
  ['no sales representative', { sales_rep: [] }, false],
  ['no line', { opportunity_lines: [] }, false],
  ['a representative twice', { sales_rep: [rep, { ...rep, _id: undefined }] }, false],
  ["another enterprise's representative", { sales_rep: [{ ...rep, sales_rep_id: foreignRep._id }] }, false],
  ['an end on the day before', period('2031-01-01', '2030-12-31'), false],
  ['an end on the first day', period('2031-01-01', '2031-01-01'), true],
  ['a line without figures', { opportunity_lines: [{ product_service: 'Survey', line_description: 'Hull' }] }, true],
])('an opportunity with %s', async (_, change, isTaken) => {
  const { status } = await admin.ask('PUT', `crmopportunities/${docking._id}`, change);
  expect(status < 300).toBe(isTaken);
});

test('whoever enters opportunities names a representative, also without the page of these', async () => {
  const office = await server.signIn('ridge.office');
  const [{ _id: _, ...known }] = (await rowsOf<CrmOpportunity>('crmopportunities', '', stranger)) as [CrmOpportunity];
  const giveBack = await setRights(stranger, 'ADMIN', { 'CRM_SALESREPS/actions/view': false });
  const [option] = await office.get<{ ID: number }[]>('crmsalesreps?type=drop');
  const sales_rep = [{ sales_rep_id: option!.ID, from_date: '2031-01-01' }];
  const made = await office.post('crmopportunities', { ...known, opportunity_num: 'O-31', sales_rep });
  expect(made).toMatchObject({ sales_rep: [{ sales_rep_name: 'Owen Pratt' }] });
  await giveBack();
});

test('a line without a total shows what it costs', async () => {
  const line = { product_service: 'Survey', line_description: 'Hull', quantity: 3, price: 0.1 };
  await admin.put(`crmopportunities/${docking._id}`, { opportunity_lines: [line, { ...line, line_total: 0.2 }] });
  expect(await find('crmopportunities', 'docking')).toMatchObject({
    opportunity_lines: [{ line_total: 0.3 }, { line_total: 0.2 }],
  });
});

test('a quote refers to an opportunity of its own account only', async () => {
  const account = docking.account_details.account_id;
  const [quote] = await rowsOf<CrmQuote>('crmquotes', `account_details.account_id=${account}`);
  const others = (await rowsOf<CrmOpportunity>('crmopportunities')).filter(
    (one) => one.account_details.account_id !== account,
  );
  const refer = async (body: object) => (await admin.ask('PUT', `crmquotes/${quote!._id}`, body)).status;
  expect([
    await refer({ reference_opportunity: { opportunity_id: others[0]!._id } }),
    await refer({ reference_opportunity: { opportunity_id: docking._id } }),
    await refer({ account_details: others[0]!.account_details }),
  ]).toEqual([400, 200, 400]);
});

test('an accepted quote keeps its figures until its status is set back', async () => {
  const [quote] = await rowsOf<CrmQuote>('crmquotes', 'status.lookup_name=ACCEPTED');
  const path = `crmquotes/${quote!._id}`;
  const change = async (changes: object) => {
    const { status, body } = await admin.ask('PUT', path, changes);
    return status === 200 ? status : (body as ServerError).field;
  };
  expect([await change({ quote_total: 1 }), await change({ quote_lines: [] })]).toEqual(['quote_total', 'quote_lines']);
  expect(await change({ quote_name: 'Mooring ropes, signed' })).toBe(200);
  const [{ status }] = (await rowsOf<CrmQuote>('crmquotes', 'status.lookup_name=SENT')) as [CrmQuote];
  expect(await change({ status, quote_total: 1 })).toBe(200);
});

test('a representative, an account, an opportunity and its quote come in from workbooks', async () => {
  const entity = { business_entity_name: 'HEAD_OFFICE' };
  const day = new Date('2030-03-01');
  const served = { 'sales_rep.sales_rep_name': 'Kofi Mensah', 'sales_rep.from_date': day };
  const code = docking.contact_details[0]!.phone_country_code.lookup_name;
  const deal = (word: string, account: string) => ({
    ...entity,
    [`${word}_num`]: `${word}-${account}`,
    [`${word}_name`]: 'Crane hire',
    [`${word}_type`]: 'Services',
    'account_details.account_name': account,
    description: 'For the summer.',
    'contact_details.fname': 'Ada',
    'contact_details.lname': 'Falk',
    'contact_details.email': 'ada@example.org',
    'contact_details.phone_country_code': code,
    'contact_details.phone': '4055550999',
    ...served,
    [`${word}_lines.product_service`]: 'Crane',
    [`${word}_lines.quantity`]: 3,
    [`${word}_lines.price`]: 0.1,
    [`${word}_lines.line_description`]: 'By the day',
  });
  const profile = { 'sales_profile.status': 'Active', 'sales_profile.effective_start_date': day };
  const names = { 'work_resourse.work_resource_name': 'Kofi Mensah' };
  const manager = { 'sales_profile.manager.work_resource_name': 'Hanna Keller' };
  expect(await imported('crmSalesReps', [{ ...entity, ...names, ...manager, ...profile }])).toEqual(['Created']);
  const account = { account_name: 'Falk Bau', account_short_name: 'Falk', account_type: 'Prospect', status: 'Active' };
  // A list that was corrected is imported again as a whole.
  for (const result of ['Created', expect.stringMatching(/^Refused: .*exists already/)])
    expect(await imported('crmAccounts', [{ ...entity, ...account, ...served }])).toEqual([result]);
  expect(await imported('crmOpportunities', [deal('opportunity', 'Falk Bau'), deal('opportunity', 'Nobody')])).toEqual([
    'Created',
    expect.stringContaining('Refused'),
  ]);
  const reference = { 'reference_opportunity.opportunity_num': 'opportunity-Falk Bau' };
  expect(await imported('crmQuotes', [{ ...deal('quote', 'Falk Bau'), ...reference }])).toEqual(['Created']);

  const { _id } = await find<CrmAccount>('crmaccounts', 'Falk');
  await admin.ask('PUT', `crmaccounts/${_id}`, { account_short_name: 'FB' });
  expect(await find('crmquotes', 'Crane')).toMatchObject({
    account_details: { account_short_name: 'FB' },
    reference_opportunity: { opportunity_name: 'Crane hire' },
    sales_rep: [{ sales_rep_name: 'Kofi Mensah' }],
    quote_lines: [{ line_total: 0.3 }],
    quote_total: 0.3,
  });
  const more = { ...deal('quote', 'Falk Bau'), 'quote_lines.quantity': 7 };
  expect(await imported('crmQuotes', [more], { type: 'update', updateColums: 'quote_lines' })).toEqual(['Changed']);
  expect(await find('crmquotes', 'Crane')).toMatchObject({ quote_lines: [{ line_total: 0.7 }], quote_total: 0.7 });
});
