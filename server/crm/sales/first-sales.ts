import { crmAccount, type CrmAccount } from '../../../domain/crm/sales/crm-account.ts';
import { crmSalesRep, type CrmSalesRep } from '../../../domain/crm/sales/crm-sales-rep.ts';
import { crmOpportunity, crmQuote } from '../../../domain/crm/sales/deals.ts';
import { referenceTo } from '../../../domain/records/reference-values.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { addressOf, DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { ACCOUNTS, SALES_REPS } from './sample-sales.ts';

export default seed('sales', 45, async (sample) => {
  const { work, add, lookup, daysFromNow } = sample;
  const employees = await work.records.find(workResource);
  const employee = (name: string) =>
    referenceTo(
      crmSalesRep.fields!.work_resourse,
      employees.find((one) => one.work_resource_name === name)!,
    ) as CrmSalesRep['work_resourse'];
  const day = (days: number) => `${daysFromNow(days).slice(0, 10)}T00:00:00.000Z`;
  const business_entity_name = lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE');
  const towns = new Map<number, CrmAccount['address']>();
  for (const home of DEMO_ENTERPRISES.filter(({ id }) => ACCOUNTS.some(({ of }) => of === id))) {
    const { primary: _, ...town } = await addressOf(home, sample);
    towns.set(home.id, town);
  }

  const reps = new Map<string, number>();
  for (const { of, name, managers } of SALES_REPS) {
    const sales_profile = managers.map(([manager, from, to], place) => ({
      _id: place + 1,
      manager: employee(manager),
      status: lookup('WORK_CLIENT_STATUSES', to ? 'INACTIVE' : 'ACTIVE'),
      effective_start_date: daysFromNow(from, 9),
      ...(to && { effective_end_date: daysFromNow(to, 17) }),
    }));
    const { _id } = await add(crmSalesRep, {
      enterprise: sample.enterprise(of),
      business_entity_name,
      work_resourse: employee(name),
      sales_profile,
      current_profile: sales_profile.at(-1),
    });
    reps.set(name, _id);
  }

  const accounts = new Map<string, number>();
  let series = 100;
  for (const one of ACCOUNTS) {
    const common = { enterprise: sample.enterprise(one.of), business_entity_name };
    const town = towns.get(one.of)!;
    const [fname, lname, phone] = one.contact;
    const domain = `${one.short.toLowerCase()}.example.org`;
    const email = `${fname.toLowerCase()}@${domain}`;
    const contact = { _id: 1, fname, lname, email, phone_country_code: town.phone_country_code!, phone };
    const rep = { _id: 1, sales_rep_id: reps.get(one.rep)!, sales_rep_name: one.rep };
    const names = { account_name: one.name, account_short_name: one.short };
    const { _id: account_id } = await add(crmAccount, {
      ...common,
      ...names,
      account_type: lookup('CRM_ACCOUNT_TYPES', one.type),
      account_sub_type: lookup('CRM_ACCOUNT_SUBTYPES', one.isLarge ? 'KEY_ACCOUNT' : 'SMALL_BUSINESS'),
      industry_type: lookup('CRM_ACCOUNT_INDUSTRY_TYPES', one.industry),
      industry_sub_type: lookup('CRM_ACCOUNT_INDUSTRY_SUBTYPES', 'SERVICES'),
      annual_revenue: lookup('CRM_ACCOUNT_ANNUAL_REVENUE', one.isLarge ? '50_TO_250_MILLION' : '1_TO_10_MILLION'),
      employee_count: lookup('CRM_ACCOUNT_EMPLOYEE_COUNT', one.isLarge ? '251_TO_1000' : '11_TO_50'),
      description: one.about,
      address: { ...town, address_line1: one.street, email: `office@${domain}`, phone },
      contact_details: [
        { ...contact, contact_type: lookup('CONTACT_TYPES', 'PRIMARY'), primary: true, is_enabled: true },
      ],
      sales_rep: [{ ...rep, from_date: daysFromNow(-180, 9) }],
      relationships: (one.parent ? [one.parent] : []).map((related_account_name) => ({
        _id: 1,
        related_account_id: accounts.get(related_account_name)!,
        related_account_name,
        relation_type: lookup('CRM_ACCOUNT_RELATION_TYPES', 'PARENT_COMPANY'),
      })),
      status: lookup('CRM_ACCOUNT_STATUSES', one.hasClosed ? 'INACTIVE' : 'ACTIVE'),
      ...(one.hasClosed && { reason_inactivate: lookup('REASONS_CRM_ACCOUNT_INACTIVATE', 'COMPANY_CLOSED') }),
    });
    accounts.set(one.name, account_id);

    for (const deal of one.deals) {
      const lines = deal.lines.map(([product_service, quantity, price, line_description], place) => ({
        _id: place + 1,
        product_service,
        quantity,
        price,
        line_total: quantity * price,
        line_description,
      }));
      const total = lines.reduce((sum, { line_total }) => sum + line_total, 0);
      const focus = one.type === 'PROSPECT' ? 'NEW_CUSTOMER' : 'EXISTING_CUSTOMER';
      const shared = (type: string) => ({
        ...common,
        account_details: { account_id, ...names },
        contact_details: [contact],
        sales_rep: [{ ...rep, from_date: day(Math.min(deal.closesIn, 0) - 45) }],
        currency: lookup('CURRENCIES', one.of === 3 ? 'EUR' : 'INR'),
        estimated_closure: lookup(`${type}_ESTIMATED_CLOSURE`, deal.closesIn > 45 ? 'NEXT_QUARTER' : 'THIS_MONTH'),
        probability_closure: lookup(`${type}_PROBABILITY_CLOSURE`, `${deal.chance}_PERCENT`),
        description: deal.about,
      });
      const named = { opportunity_num: `OP-${++series}`, opportunity_name: deal.name };
      const { _id: opportunity_id } = await add(crmOpportunity, {
        ...shared('OPPORTUNITY'),
        ...named,
        opportunity_type: lookup('OPPORTUNITY_TYPES', deal.type),
        opportunity_focus: lookup('OPPORTUNITY_FOCUS', focus),
        sales_stage: lookup('OPPORTUNITY_SALES_STAGES', deal.stage),
        status: lookup('OPPORTUNITY_STATUSES', deal.status),
        expected_close_date: day(deal.closesIn),
        opportunity_total: total,
        opportunity_lines: lines,
      });
      if (!deal.quote) continue;
      await add(crmQuote, {
        ...shared('QUOTE'),
        quote_num: `Q-${series}`,
        quote_name: `Offer: ${deal.name}`,
        quote_type: lookup('QUOTE_TYPES', deal.type),
        quote_focus: lookup('QUOTE_FOCUS', focus),
        status: lookup('QUOTE_STATUSES', deal.quote),
        reference_opportunity: { opportunity_id, ...named },
        quote_expiry_date: day(deal.closesIn + 14),
        quote_total: total,
        quote_lines: lines,
      });
    }
  }
});
