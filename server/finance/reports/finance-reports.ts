import { dayIn, isPlainDay } from '../../../domain/dates/utc-offset.ts';
import { glAccountCode } from '../../../domain/finance/gl-account-code.ts';
import {
  figuresOf,
  FINANCE_REPORT_NAMES,
  type FinanceReportName,
  type FinanceReportReply,
} from '../../../domain/finance/reports/finance-report.ts';
import { statement, type Account } from '../../../domain/finance/reports/statements.ts';
import { badRequest, notAllowed } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { page } from '../../engine/pages/page.ts';
import { lookupNames } from '../../engine/records/lookup-names.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import { keepReport } from '../../engine/reports/kept-reports.ts';
import { writeWorkbook, type Sheet } from '../../engine/reports/workbooks.ts';
import { mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { turnoversOf, type Books } from './turnovers.ts';

const TITLES = { TRIAL_BALANCE: 'Trial balance', BALANCE_SHEET: 'Balance sheet', PROFIT_AND_LOSS: 'Profit and loss' };
const DESCRIBED = {
  sno: '#',
  account_code: 'Account Code',
  account_name: 'Account Name',
  account_class_type: 'Type',
  account_class: 'Account Class',
  account_group: 'Account Group',
};

/** A moment counts as its day where the caller is. */
function dayOf(text: string | undefined, { caller }: Work): string {
  const date = new Date(/^[12]\d{3}-\d\d-\d\d/.test(text ?? '') ? text! : NaN);
  if (Number.isNaN(date.getTime())) throw badRequest('Not a date');
  return dayIn(date, isPlainDay(date) ? 0 : caller.utcOffset);
}

/** As the chart of accounts has them now, so that a renamed account stays one row. */
async function accountsOf(work: Work, ids: readonly number[], { enterpriseId }: Books): Promise<Account[]> {
  const codes = await work.records.find(glAccountCode, { path: '_id', is: [...new Set(ids)] });
  const types = codes.map((code) => code.gl_account_class.gl_account_class_type);
  const nameOf = await lookupNames(types, await enterpriseOf(work, enterpriseId), 'en', work);
  return codes.map((code, i) => ({
    id: code._id,
    isResult: ['INCOME', 'EXPENSES'].includes(types[i]!.lookup_name),
    account_code: code.gl_account_code,
    account_name: code.gl_account_name,
    account_class_type: nameOf(types[i]!),
    account_class: code.gl_account_class.gl_account_class_name,
    account_group: code.gl_account_group.gl_account_group_name,
  }));
}

/** Amounts of several currencies mean nothing together, which the file must say as the page does. */
const currencyNote = (currencies: readonly string[]) =>
  currencies.length > 1
    ? `Careful: entries in ${currencies.join(', ')} are added up without conversion.`
    : `Amounts in ${currencies.join()}. Net is debit less credit.`;

function sheetOf(name: FinanceReportName, reply: FinanceReportReply): Sheet {
  const { data = [], totals, profit, currencies = [] } = reply;
  const period = name === 'TRIAL_BALANCE' ? { year: 'Year', month: 'Month' } : {};
  const columns = [...Object.entries({ ...DESCRIBED, ...period }), ...figuresOf(name)];
  const rows: object[] = [...data, { account_name: 'Total', ...totals }];
  if (profit) rows.push({ account_name: 'Profit or loss', bnet: profit.previous, cnet: profit.current });
  return {
    header: columns.map(([, heading]) => heading),
    rows: [...rows.map((row) => columns.map(([key]) => Reflect.get(row, key))), [], [currencyNote(currencies)]],
  };
}

async function financeReport(work: Work, name: FinanceReportName, books: Books): Promise<FinanceReportReply> {
  const { start, end } = books;
  if (end < start) return { error: 'The period ends before it starts.' };
  const turnovers = await turnoversOf(work, books);
  const accounts = await accountsOf(
    work,
    turnovers.map(({ account }) => account),
    books,
  );
  const currencies = [...new Set(turnovers.map(({ currency }) => currency))].filter(Boolean).sort();
  const reply = { ...statement(name, accounts, turnovers), currencies };
  if (!reply.data.length) return { error: 'There are no postings for this report and period.', code: 'NO_POSTINGS' };
  const month = new Date(end).toLocaleString('en', { month: 'long', timeZone: 'UTC' });
  if (name === 'TRIAL_BALANCE')
    for (const row of reply.data) Object.assign(row, { year: Number(end.slice(0, 4)), month });
  const workbook = await writeWorkbook(TITLES[name], sheetOf(name, reply));
  // Business entities are shared codes, so the enterprise belongs to the name too.
  const file = `${TITLES[name]} ${start} to ${end} (${books.enterpriseId}-${books.entityId}).xlsx`;
  const { fileName } = await keepReport(work, file, workbook);
  return { ...reply, report_path: `static/${fileName}` };
}

export default [
  route('GET', 'api/v1/financetrialbalances', {
    async handle(work, { query }) {
      const { caller, server } = work;
      const { enterprise_id: enterpriseId } = await enterpriseOf(work, query['enterprise_id']);
      if (
        !mayActIn(caller, enterpriseId) ||
        !(await server.rights.can(caller, 'FINANCE_REPORTS', 'VIEW', enterpriseId))
      )
        throw notAllowed();
      const name = FINANCE_REPORT_NAMES.find((one) => one === query['report_name']);
      if (!name) return { error: 'There is no such report.' };
      const entityId = Number(query['business_entity_id']);
      if (!Number.isSafeInteger(entityId)) throw badRequest('Not a business entity');
      const [start, end] = [dayOf(query['start_date'], work), dayOf(query['end_date'], work)];
      return financeReport(work, name, { enterpriseId, entityId, start, end });
    },
  }),
  page('FINANCE_REPORTS', {
    names: { en: 'Finance reports', hd: 'वित्तीय रिपोर्ट', sp: 'Informes financieros', te: 'ఆర్థిక నివేదికలు' },
    application: 'FINANCE',
    route: '/finance/financereports/list',
    access: { admin: ['VIEW'] },
    places: [{ menu: 'BUSINESS', icon: 'scale-balanced', order: 304 }],
    searchFields: false,
  }),
];
