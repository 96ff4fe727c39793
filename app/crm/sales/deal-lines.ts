import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { CrmSalesRepEntry } from '../../../domain/crm/sales/crm-sales-rep.ts';
import { type CrmContactEntry, type Deal, lineTotal, type OpportunityLine } from '../../../domain/crm/sales/deals.ts';
import { phoneColumn, phoneText } from '../../framework/blocks/phone-text.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { SALES_REP_TABLE } from './sales-lines.ts';

/** The dialogs of the three tables are numbered through: add, edit and remove for each. */
const dialogsFrom = (first: number) => ({
  ADD: { dialog: `exampleModal${first}` },
  EDIT: { dialog: `exampleModal${first + 1}` },
  DELETE: { dialog: `exampleModal${first + 2}` },
  VIEW: { dialog: `exampleModal${first + 1}` },
});

export const contactTable = lineTable<CrmContactEntry, Deal>({
  label: 'COMMON_BLOCK_TITLES.CONTACT_DETAILS',
  name: 'COMMON_FIELDS.CONTACT',
  fields: {
    fname: { label: 'COMMON_FIELDS.FIRST_NAME' },
    lname: { label: 'COMMON_FIELDS.LAST_NAME' },
    email: { label: 'COMMON_FIELDS.EMAIL' },
    ...phoneFields<CrmContactEntry>('', {
      fields: { phone_country_code: { in: ['create', 'edit'] }, phone: { in: ['create', 'edit'] } },
    }),
    phone_extn: { label: 'COMMON_FIELDS.EXTENSION', in: ['create', 'edit'] },
    $phone_number: {
      ...phoneColumn<CrmContactEntry>(({ phone_country_code, phone, phone_extn }) =>
        phoneText(phone_country_code, phone, phone_extn),
      ),
      control: 'shown',
      in: ['view'],
    },
  },
  columns: ['fname', 'lname', '$phone_number', 'email'],
  phone(text) {
    const said = (label: string, value: string) => `${inject(TranslateService).instant(label)}: ${value}`;
    return [
      `${said('COMMON_FIELDS.FIRST_NAME', text('fname'))} ; ${said('COMMON_FIELDS.LAST_NAME', text('lname'))}`,
      said('COMMON_FIELDS.PHONE_NUMBER', text('$phone_number')),
      said('COMMON_FIELDS.EMAIL', text('email')),
    ];
  },
  order: ['fname', 'lname', 'email', 'phone_country_code', 'phone', 'phone_extn'],
  ids: dialogsFrom(1),
});

export const salesRepTable = lineTable<CrmSalesRepEntry, Deal>({ ...SALES_REP_TABLE, ids: dialogsFrom(4) });

function proposeTotal({ values, parent }: FormContext<OpportunityLine>) {
  const line_total = lineTotal(values, (parent as Partial<Deal> | undefined)?.currency);
  return line_total === undefined ? undefined : { line_total };
}

/** A line's total is proposed, and can be overwritten, such as by a discount. Their sum stands below the table. */
export const productTable = (label: string) =>
  lineTable<OpportunityLine, Deal>({
    label,
    name: 'CRM_OPPORTUNITIES.LINE',
    fields: {
      product_service: { label: 'CRM_OPPORTUNITIES.CRM_PRODUCT_OR_SERVICE' },
      quantity: { label: 'CRM_OPPORTUNITIES.CRM_QUANTITY', changed: proposeTotal },
      price: { label: 'CRM_OPPORTUNITIES.CRM_PRICE', changed: proposeTotal },
      line_total: { label: 'CRM_OPPORTUNITIES.LINE_TOTAL' },
      line_description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    },
    phone: ['product_service', 'quantity', 'price', 'line_total'],
    order: ['product_service', 'line_description'],
    totals: ['line_total'],
    ids: dialogsFrom(7),
  });
