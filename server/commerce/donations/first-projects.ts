import { donateProject } from '../../../domain/commerce/donations/donate-project.ts';
import { donation } from '../../../domain/commerce/donations/donation.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../../social/index.ts';

interface Story {
  readonly name: string;
  readonly purpose: string;
  readonly about?: string;
  readonly type: string;
  readonly group: string;
  /** The organizer, then the coordinators. */
  readonly runBy: string;
  readonly target: number;
  /** The start and the target date, in days from now. */
  readonly days: readonly [number, number];
  readonly isClosed?: true;
  /** Amounts by account. The project's own people have paid by check or in cash, the others online. */
  readonly given: Readonly<Record<string, number>>;
}

/** Each enterprise's currency, and what the stories' amounts are multiplied by in it. */
const CURRENCIES: Readonly<Record<number, readonly [string, number]>> = {
  1: ['INR', 50],
  2: ['INR', 50],
  3: ['EUR', 1],
  4: ['USD', 1],
};

const STORIES: Readonly<Record<number, readonly Story[]>> = {
  1: [
    {
      name: 'Weather station for the roof',
      purpose: 'Sensors and a mast for the Science Club',
      about:
        'We have built the logger ourselves. What is missing is a wind gauge, a rain gauge and a mast that stands up to the winter.',
      type: 'EDUCATION',
      group: 'Science Club',
      runBy: 'ridge.member grace.liu hana.sato',
      target: 1200,
      days: [-24, 36],
      given: {
        'grace.liu': 100,
        'paula.fernandes': 250,
        'ridge.member': 20,
        'vikram.nair': 150,
        'amara.diallo': 200,
        'demo.user': 25,
      },
    },
    {
      name: 'A minibus for away games',
      purpose: 'Replace the old minibus before next season',
      about: 'The teams travel to fourteen away games a year, and the old bus will not pass its next inspection.',
      type: 'SPORTS',
      group: 'Basketball',
      runBy: 'ridge.admin ridge.coach',
      target: 18_000,
      days: [-50, 130],
      given: {
        'ridge.admin': 500,
        'jonas.weber': 2500,
        'ridge.coach': 300,
        'tomas.lindgren': 1200,
        'ridge.fan': 80,
        'amara.diallo': 3000,
        'ridge.member': 15,
      },
    },
    {
      name: 'Costumes for the spring play',
      purpose: 'Fabric and hire for twenty-two parts',
      type: 'OTHER',
      group: 'Drama Society',
      runBy: 'miriam.adler chloe.dubois',
      target: 900,
      days: [-3, 57],
      given: {},
    },
    {
      name: 'Books for the new library corner',
      purpose: 'Two hundred books for the youngest readers',
      type: 'EDUCATION',
      group: "Parents' Circle",
      runBy: 'ridge.admin paula.fernandes',
      target: 2000,
      days: [-200, -140],
      isClosed: true,
      given: { 'paula.fernandes': 400, 'vikram.nair': 600, 'jonas.weber': 750, 'daniel.reyes': 300 },
    },
  ],
  2: [
    {
      name: 'Raised beds by the boathouse',
      purpose: 'Timber and soil for six new beds',
      type: 'ENVIRONMENT',
      group: 'Garden Club',
      runBy: 'ella.novak demo.admin',
      target: 800,
      days: [-14, 46],
      given: { 'priya.raman': 60, 'sam.whitaker': 120 },
    },
  ],
  3: [
    {
      name: 'Harbour run for the lifeboat',
      purpose: 'New survival suits for the volunteer crew',
      type: 'EMERGENCY_RELIEF',
      group: 'Running Club',
      runBy: 'marco.bianchi harbour.employee',
      target: 5000,
      days: [-18, 42],
      given: { 'harbour.admin': 1000, 'ingrid.solberg': 200, 'harbour.employee': 50, 'kofi.mensah': 75 },
    },
    {
      name: 'A defibrillator for the gatehouse',
      purpose: 'Within reach of the neighbours, day and night',
      type: 'HEALTH',
      group: 'Safety Committee',
      runBy: 'harbour.admin lena.hoffmann',
      target: 1800,
      days: [-9, 51],
      given: { 'yusuf.demir': 40, 'lena.hoffmann': 150 },
    },
  ],
  4: [
    {
      name: 'Winter soup kitchen',
      purpose: 'A warm meal every Friday until spring',
      type: 'EMERGENCY_RELIEF',
      group: 'Volunteers',
      runBy: 'demo.admin ruth.ellison',
      target: 3000,
      days: [-30, 60],
      given: { 'theo.grant': 300, 'demo.user': 45, 'ruth.ellison': 500 },
    },
  ],
};

export default seed('donate projects', 40, async ({ work, add, addAll, enterprise, lookup, daysFromNow }) => {
  for (const [id, stories] of Object.entries(STORIES)) {
    const community = await demoCommunity(work, Number(id));
    const owner = enterprise(Number(id));
    const [code, rate] = CURRENCIES[Number(id)]!;
    const currency = lookup('CURRENCIES', code);
    for (const { name, purpose, about, type, group, runBy, target, days, isClosed, given } of stories) {
      const team = runBy.split(' ');
      const [organizer, ...coordinators] = team.map(community.named);
      const { _id } = await add(donateProject, {
        enterprise: owner,
        created_by: community.author(team[0]!),
        createdAt: daysFromNow(days[0], 9),
        donate_project_name: name,
        purpose,
        description: about,
        donate_project_type: lookup('DONATE_PROJECT_TYPES', type),
        donate_project_status: lookup('DONATE_PROJECT_STATUSES', isClosed ? 'INACTIVE' : 'ACTIVE'),
        reason_inactivate: isClosed && lookup('REASONS_DONATE_PROJECT_INACTIVATE', 'TARGET_REACHED'),
        groups: [{ group_id: community.group(group)._id, group_name: group }],
        organizer,
        coordinators,
        target_amount: target * rate,
        currency,
        start_date: daysFromNow(days[0], 0),
        target_date: daysFromNow(days[1], 0),
        bank_details: {
          bank_name: 'Riverside Savings Bank',
          account_number: `00${id}4417290`,
          ifsc_code: 'RIVR0001204',
        },
      });
      await addAll(
        donation,
        Object.entries(given).map(([account, amount], place) => {
          const way = !team.includes(account) ? 'PAYMENT' : amount < 100 ? 'CASH' : 'CHECK';
          return {
            enterprise: owner,
            donate_project: { donate_project_id: _id, donate_project_name: name },
            user_profile: community.named(account),
            transaction_type: lookup('TRANSACTION_TYPES', way),
            currency_code: currency.lookup_name,
            is_other_currency: false,
            payment_gateway_details: {
              TXNAMOUNT: amount * rate,
              TXNDATE: daysFromNow(days[0] + 1 + place * 3, 10 + place),
            },
            proof: way === 'CHECK' ? { check_bank: 'Northgate Bank', check_number: `00${412 + place}` } : {},
          };
        }),
      );
    }
  }
});
