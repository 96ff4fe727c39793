import { glAccountClass } from '../../domain/finance/gl-account-class.ts';
import { glAccountCode } from '../../domain/finance/gl-account-code.ts';
import { glAccountGroup } from '../../domain/finance/gl-account-group.ts';
import { glAccountSetup } from '../../domain/finance/gl-account-setup.ts';
import { referenceTo } from '../../domain/records/reference-values.ts';
import { seed } from '../engine/seeds/seed.ts';

const CLASSES: readonly [number: string, name: string, type: string, about: string][] = [
  ['1000', 'Assets', 'ASSETS', 'What the organisation owns'],
  ['2000', 'Liabilities', 'LIABILITIES', 'What it owes to others'],
  ['3000', 'Equity', 'EQUITY', 'What remains to its owners'],
  ['4000', 'Income', 'INCOME', 'Fees, sales and donations'],
  ['5000', 'Expenses', 'EXPENSES', 'Salaries, rent and other costs'],
];

/** A group's class is the one with the same first digit; a code's group has the same first two. */
const GROUPS: readonly [number: string, name: string, about: string, parent?: string][] = [
  ['1000', 'Current assets', 'Money, and what becomes money within a year'],
  ['1100', 'Cash and bank', 'The till and the bank accounts', '1000'],
  ['1200', 'Receivables', 'Invoices that are not paid yet', '1000'],
  ['1500', 'Fixed assets', 'Equipment that serves for years'],
  ['2100', 'Current liabilities', 'Due within a year'],
  ['3100', 'Reserves', 'Surpluses of earlier years'],
  ['4100', 'Fees and sales', 'What members and visitors pay'],
  ['4200', 'Sponsoring and donations', 'What supporters give'],
  ['5000', 'Operating costs', 'The costs of running the organisation'],
  ['5100', 'Staff', 'Salaries and training', '5000'],
  ['5200', 'Premises and supplies', 'Rent, energy and purchases', '5000'],
];

const CODES: readonly [code: string, name: string, tags: string, setup?: string][] = [
  ['1110', 'Cash', 'till, petty cash', 'CASH'],
  ['1120', 'Bank account', 'bank', 'BANK'],
  ['1210', 'Accounts receivable', 'customers', 'ACCOUNTS_RECEIVABLE'],
  ['1510', 'Equipment', 'depreciable'],
  ['2110', 'Accounts payable', 'suppliers', 'ACCOUNTS_PAYABLE'],
  ['2120', 'Salaries payable', 'payroll', 'SALARIES_PAYABLE'],
  ['2130', 'Taxes payable', 'tax'],
  ['3110', 'Retained earnings', 'year end', 'RETAINED_EARNINGS'],
  ['4110', 'Membership fees', 'members, recurring', 'SALES'],
  ['4120', 'Ticket sales', 'events'],
  ['4210', 'Sponsorship income', 'sponsors'],
  ['4220', 'Donations', 'gifts'],
  ['5110', 'Salaries', 'payroll'],
  ['5210', 'Rent', 'premises, recurring'],
  ['5220', 'Utilities', 'premises, energy'],
  ['5230', 'Supplies', 'purchases'],
];

export default seed('chart of accounts', 30, async ({ add, addAll, lookup, enterprise, work }) => {
  for (const id of [1, 3]) {
    const common = {
      enterprise: enterprise(id),
      business_entity_name: lookup('BUSINESS_ENTITY_NAMES'),
      is_enabled: true,
    };
    // Older installations have the classes already.
    const known = await work.records.find(glAccountClass, { path: 'enterprise.enterprise_id', is: id });
    const missing = CLASSES.filter(([number]) => !known.some((one) => one.gl_account_class_num === number));
    const added = await addAll(
      glAccountClass,
      missing.map(([gl_account_class_num, gl_account_class_name, type, description]) => ({
        ...common,
        gl_account_class_num,
        gl_account_class_name,
        gl_account_class_type: lookup('GL_ACCOUNT_CLASS_TYPES', type),
        description,
      })),
    );
    const classOf = (number: string) =>
      [...known, ...added].find((one) => one.gl_account_class_num === `${number[0]}000`)!;

    const groups = new Map<string, object>();
    for (const [number, name, description, parent] of GROUPS) {
      const { gl_account_class, gl_account_parent_group_id } = glAccountGroup.fields!;
      const group = await add(glAccountGroup, {
        ...common,
        gl_account_group_num: number,
        gl_account_group_name: name,
        gl_account_class: referenceTo(gl_account_class, classOf(number)),
        gl_account_parent_group_id: parent ? referenceTo(gl_account_parent_group_id, groups.get(parent)!) : undefined,
        description,
      });
      groups.set(number, group);
    }

    for (const [number, name, tags, setup] of CODES) {
      const { gl_account_class, gl_account_group } = glAccountCode.fields!;
      const code = await add(glAccountCode, {
        ...common,
        gl_account_code: number,
        gl_account_name: name,
        gl_account_tags: tags,
        gl_account_class: referenceTo(gl_account_class, classOf(number)),
        gl_account_group: referenceTo(gl_account_group, groups.get(`${number.slice(0, 2)}00`)!),
        description: '',
      });
      if (!setup) continue;
      await add(glAccountSetup, {
        ...common,
        gl_account_setup_name: lookup('GL_ACCOUNT_SETUP_NAMES', setup),
        gl_account_class_type: lookup('GL_ACCOUNT_SETUP_NAMES', setup),
        gl_account_code_object: referenceTo(glAccountSetup.fields!.gl_account_code_object, code),
      });
    }
  }
});
