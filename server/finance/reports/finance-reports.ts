import { DEFAULT_LANGUAGE, LANGUAGES, languageTag } from '../../../domain/admin/config/languages.ts';
import { dayIn, isPlainDay } from '../../../domain/dates/utc-offset.ts';
import { isProfit } from '../../../domain/finance/gl-account-class.ts';
import { glAccountCode } from '../../../domain/finance/gl-account-code.ts';
import {
  figuresOf,
  FINANCE_REPORT_NAMES,
  type FinanceReportName,
  type FinanceReportReply,
} from '../../../domain/finance/reports/finance-report.ts';
import { statement, type Account } from '../../../domain/finance/reports/statements.ts';
import { appText } from '../../engine/http/app-texts.ts';
import { badRequest, notAllowed } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { page } from '../../engine/pages/page.ts';
import { lookupNames } from '../../engine/records/lookup-names.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import { headingsIn } from '../../engine/reports/headings.ts';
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
async function accountsOf(
  work: Work,
  ids: readonly number[],
  { enterpriseId }: Books,
  language: string,
): Promise<Account[]> {
  const codes = await work.records.find(glAccountCode, { path: '_id', is: [...new Set(ids)] });
  const types = codes.map((code) => code.gl_account_class.gl_account_class_type);
  const nameOf = await lookupNames(types, await enterpriseOf(work, enterpriseId), language, work);
  return codes.map((code, i) => ({
    id: code._id,
    isResult: isProfit(types[i]!),
    account_code: code.gl_account_code,
    account_name: code.gl_account_name,
    account_class_type: nameOf(types[i]!),
    account_class: code.gl_account_class.gl_account_class_name,
    account_group: code.gl_account_group.gl_account_group_name,
  }));
}

/** Amounts of several currencies mean nothing together, which the file must say as the page does. */
async function currencyNote(currencies: readonly string[], language: string, { server }: Work): Promise<string> {
  const [text, english] =
    currencies.length > 1
      ? ['MIXED', `Careful: entries in ${currencies.join(', ')} are added up without conversion.`]
      : ['CURRENCY', `Amounts in ${currencies.join()}. Net is debit less credit.`];
  const fault = { text: `FINANCE_REPORTS.${text}`, values: { currencies: currencies.join(', ') } };
  return (await appText(fault, server.settings.clientFolder, language)) ?? english;
}

/** The reports' own words are the keys of their texts in the app. */
const wordsIn = (language: string, words: readonly string[], work: Work): Promise<string[]> =>
  headingsIn(
    language,
    words.map((word) => [word, word]),
    work,
  );

async function sheetOf(
  name: FinanceReportName,
  reply: FinanceReportReply,
  language: string,
  work: Work,
): Promise<Sheet> {
  const { data = [], totals, profit, currencies = [] } = reply;
  const period = name === 'TRIAL_BALANCE' ? { year: 'Year', month: 'Month' } : {};
  const columns = [...Object.entries({ ...DESCRIBED, ...period }), ...figuresOf(name)];
  const [total, result] = await wordsIn(language, ['Total', 'Profit or loss'], work);
  const rows: object[] = [...data, { account_name: total, ...totals }];
  if (profit) rows.push({ account_name: result, bnet: profit.previous, cnet: profit.current });
  return {
    header: await wordsIn(
      language,
      columns.map(([, heading]) => heading),
      work,
    ),
    rows: [
      ...rows.map((row) => columns.map(([key]) => Reflect.get(row, key))),
      [],
      [await currencyNote(currencies, language, work)],
    ],
  };
}

async function financeReport(
  work: Work,
  name: FinanceReportName,
  books: Books,
  language: string,
): Promise<FinanceReportReply> {
  const { start, end } = books;
  if (end < start) return { error: 'The period ends before it starts.' };
  const turnovers = await turnoversOf(work, books);
  const accounts = await accountsOf(
    work,
    turnovers.map(({ account }) => account),
    books,
    language,
  );
  const currencies = [...new Set(turnovers.map(({ currency }) => currency))].filter(Boolean).sort();
  const reply = { ...statement(name, accounts, turnovers), currencies };
  if (!reply.data.length) return { error: 'There are no postings for this report and period.', code: 'NO_POSTINGS' };
  for (const row of reply.data)
    if (!row.account_code)
      [row.account_name = '', row.account_class_type = ''] = await wordsIn(
        language,
        [row.account_name, row.account_class_type],
        work,
      );
  const month = new Date(end).toLocaleString(languageTag(language), { month: 'long', timeZone: 'UTC' });
  if (name === 'TRIAL_BALANCE')
    for (const row of reply.data) Object.assign(row, { year: Number(end.slice(0, 4)), month });
  const [title = ''] = await wordsIn(language, [TITLES[name]], work);
  const workbook = await writeWorkbook(title, await sheetOf(name, reply, language, work));
  // Business entities are shared codes, so the enterprise belongs to the name too.
  const file = `${title} ${start} – ${end} (${books.enterpriseId}-${books.entityId}).xlsx`;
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
      const language = LANGUAGES.find(({ language_code }) => language_code === query['language'])?.language_code;
      return financeReport(work, name, { enterpriseId, entityId, start, end }, language ?? DEFAULT_LANGUAGE);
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
