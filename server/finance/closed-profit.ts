import { closedOn, fiscalYear } from '../../domain/finance/fiscal-year.ts';
import type { GlAccountCode } from '../../domain/finance/gl-account-code.ts';
import { glAccountTrx } from '../../domain/finance/journal/gl-account-trx.ts';
import { Refusal } from '../engine/http/refusal.ts';
import { enterpriseIdOf } from '../engine/records/records.ts';
import type { Work } from '../engine/work.ts';

/** The profit of a closed year stays: what is booked there can't move between it and the balance sheet. */
export async function keepClosedProfit(
  accounts: readonly GlAccountCode[],
  field: string,
  { records }: Work,
): Promise<void> {
  if (!accounts.length) return;
  const ofEnterprise = { path: 'enterprise.enterprise_id', is: enterpriseIdOf(accounts[0]!) };
  const years = await records.find(fiscalYear, ofEnterprise);
  const posted = await records.findValues<[account: string, day: string, entity: number]>(
    glAccountTrx,
    {
      all: [
        { path: 'gl_account_code_id', is: accounts.map(({ _id }) => _id) },
        { not: { path: 'is_enabled', is: 'false' } },
      ],
    },
    ['gl_account_code', 'je_date', 'business_entity_name.lookup_id'],
  );
  // Many are booked on the same day.
  const days = new Map(posted.map((one) => [one.join(), one]));
  const closed = [...days.values()].find(([, day, entity]) => {
    const own = years.filter(({ business_entity_name }) => business_entity_name.lookup_id === entity);
    return closedOn(own, day) === 'YEAR_CLOSED';
  });
  if (!closed) return;
  const [name] = closed;
  throw new Refusal(409, `Account ${name} is booked in a closed year`, {
    text: 'JOURNAL.PROFIT_CLOSED',
    values: { name },
    field,
  });
}
