import { attributeDefinition } from '../../../domain/admin/config/attribute-definition.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { clientBill, clientContract } from '../../../domain/crm/clients/client-billing.ts';
import { workClient } from '../../../domain/crm/clients/work-client.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { sampleBills, type SampleContract, sampleContract } from '../../admin/tenants/billing/sample-billing.ts';
import { addressOf, DEMO_ENTERPRISES, preferencesOf } from '../../admin/tenants/demo-enterprises.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';

interface SampleClient {
  readonly of: number;
  readonly name: string;
  readonly short: string;
  readonly about: string;
  readonly type: readonly [type: string, subType: string];
  readonly street: string;
  readonly contact: readonly [first: string, last: string, phone: string];
  readonly berth?: string;
  readonly hasLeft?: true;
  readonly contracts: readonly SampleContract[];
}

const CLIENTS: readonly SampleClient[] = [
  {
    of: 3,
    name: 'Elbe Ferries',
    short: 'Elbe',
    about: 'Runs six passenger ferries on the river.',
    type: ['EXTERNAL', 'KEY_ACCOUNT'],
    street: 'Landungsweg 3',
    contact: ['Jonas', 'Brandt', '4055550131'],
    berth: 'Pier 2, east side',
    contracts: [
      {
        name: 'Refit of the ferry Anna',
        about: 'New deck, wheelhouse and paint.',
        type: 'FIXED_PRICE',
        terms: 'QUARTERLY',
        amount: 46500,
        currency: 'EUR',
        days: [-400, -130],
      },
      {
        name: 'Fleet maintenance',
        about: 'Inspections and small repairs for all six ferries.',
        type: 'RETAINER',
        terms: 'MONTHLY',
        amount: 8250,
        currency: 'EUR',
        days: [-100, 265],
        lastBill: 'DUE',
      },
    ],
  },
  {
    of: 3,
    name: 'North Quay Terminal',
    short: 'North Quay',
    about: 'Container terminal with four gantry cranes.',
    type: ['EXTERNAL', 'STANDARD'],
    street: 'Nordkai 21',
    contact: ['Amira', 'Haddad', '4055550148'],
    contracts: [
      {
        name: 'Crane overhaul',
        about: 'Rails, cables and drives of cranes 2 and 3.',
        type: 'TIME_AND_MATERIALS',
        terms: 'MONTHLY',
        amount: 19800.75,
        currency: 'EUR',
        days: [-50, 130],
        lastBill: 'PARTLY_PAID',
      },
    ],
  },
  {
    of: 3,
    name: 'Seagull Tugs',
    short: 'Seagull',
    about: 'A family business with two tugs, sold last year.',
    type: ['EXTERNAL', 'SMALL_BUSINESS'],
    street: 'Schlepperbrücke 2',
    contact: ['Piet', 'Jansen', '4055550162'],
    hasLeft: true,
    contracts: [
      {
        name: 'Winter berth and service',
        about: 'Berth and engine service for both tugs.',
        type: 'SUBSCRIPTION',
        terms: 'QUARTERLY',
        amount: 5400,
        currency: 'EUR',
        days: [-500, -140],
        isOff: true,
        lastBill: 'OVERDUE',
      },
    ],
  },
  {
    of: 1,
    name: 'Hillside Cricket Academy',
    short: 'Hillside',
    about: 'Trains on the school ground at weekends.',
    type: ['PARTNER', 'STANDARD'],
    street: '7 Stadium Lane',
    contact: ['Kavya', 'Rao', '8055550177'],
    contracts: [
      {
        name: 'Weekend ground hire',
        about: 'The cricket ground and nets, Saturdays and Sundays.',
        type: 'SUBSCRIPTION',
        terms: 'MONTHLY',
        amount: 18000,
        currency: 'INR',
        days: [-80, 285],
        lastBill: 'DUE',
      },
    ],
  },
];

export default seed('clients', 30, async (work) => {
  const { lookup } = work;
  await work.add(attributeDefinition, {
    enterprise: work.enterprise(3),
    page_name: { page_id: pageIdOf('CLIENT'), page_name: 'CLIENT', page_display_name: 'Clients' },
    attribute_name: 'USUAL_BERTH',
    attribute_display_name: 'Usual berth',
    attribute_type: lookup('ATTRIBUTE_TYPES', 'TEXT_FIELD'),
    attribute_group: lookup('ATTRIBUTE_GROUPS', 'GENERAL'),
    sequence_order: 1,
    is_enabled: true,
    is_mandatory: false,
    is_field_level_attribute: false,
  });
  let series = 200;
  for (const sample of CLIENTS) {
    const home = DEMO_ENTERPRISES.find(({ id }) => id === sample.of)!;
    const enterprise = work.enterprise(sample.of);
    const { primary: _, ...town } = await addressOf(home, work);
    const [fname, lname, phone] = sample.contact;
    const domain = `${sample.short.toLowerCase().replace(' ', '')}.example.org`;
    const keeper = await work.work.records.first(userProfile, {
      all: [
        { path: 'enterprise.enterprise_id', is: sample.of },
        { path: 'l_name', is: ['Keller', 'Vance'] },
      ],
    });
    const { _id: client_id, client_name } = await work.add(workClient, {
      enterprise,
      client_name: sample.name,
      client_short_name: sample.short,
      description: sample.about,
      client_type: lookup('WORK_CLIENT_TYPES', sample.type[0]),
      client_sub_type: lookup('WORK_CLIENT_SUBTYPES', sample.type[1]),
      ...(keeper && { enterprise_contact: referenceTo(workClient.fields?.enterprise_contact, keeper) }),
      status: lookup('WORK_CLIENT_STATUSES', sample.hasLeft ? 'INACTIVE' : 'ACTIVE'),
      ...(sample.hasLeft && { reason_inactivate: lookup('REASONS_ENTERPRISE_INACTIVATE', 'CONTRACT_ENDED') }),
      address: { ...town, address_line1: sample.street, email: `office@${domain}`, phone },
      contacts: [
        {
          _id: 1,
          contact_type: lookup('CONTACT_TYPES', 'PRIMARY'),
          fname,
          lname,
          email: `${fname.toLowerCase()}@${domain}`,
          phone_country_code: town.phone_country_code,
          phone,
          primary: true,
          is_enabled: true,
        },
      ],
      preferences: preferencesOf(home, lookup),
      attributes: sample.berth ? [{ _id: 1, attribute_name: 'USUAL_BERTH', attribute_values: [sample.berth] }] : [],
    });
    for (const contract of sample.contracts) {
      await work.add(clientContract, {
        ...sampleContract(contract, work),
        enterprise,
        client: { client_id, client_name },
      });
      const bills = sampleBills(contract, `INV-${++series}`, work);
      await work.addAll(
        clientBill,
        bills.map((bill) => ({ ...bill, enterprise, client_id, client_name })),
      );
    }
  }
});
