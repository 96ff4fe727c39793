import { lookups } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

export default lookups('FINANCE', words, {
  FINANCE_FISCAL_YEAR_STATUSES: ['Open', 'Closed', 'Future'],
  FINANCE_REPORT_NAMES: ['Trial balance', 'Balance sheet', 'Profit and loss'],
  GL_ACCOUNT_CLASS_TYPES: ['Assets', 'Liabilities', 'Equity', 'Income', 'Expenses'],
  GL_ACCOUNT_SETUP_NAMES: [
    'Accounts receivable',
    'Accounts payable',
    'Cash',
    'Bank',
    'Sales',
    'Purchases',
    'Salaries payable',
    'Taxes payable',
    'Retained earnings',
  ],
  JOURNAL_ENTRY_TYPES: ['General', 'Adjusting', 'Accrual', 'Reversing', 'Closing', 'Opening balance'],
});
