/*
 * Builds the receipt of a donation as a complete HTML page, ready to download. It fetches the
 * donation anew, turns its details into table rows and wraps them in a page with its own styles.
 * Texts are escaped as they are put into the markup. `moneyText` is shared with the lists and the
 * progress bar.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { Donation } from '../../../domain/commerce/donations/donation.ts';
import { fullName } from '../../../domain/records/person.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { amountText } from '../../core/amounts.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { DonateProjectsService } from './donate-projects-service.ts';

/**
 * The amount comes first, then a space and the currency.
 */
export const moneyText = (amount: number | undefined, currency: string) => `${amountText(amount)} ${currency}`;

/** A page to keep or print, in the person's language and time zone. Call it where `inject()` works. */
export async function receiptOf({ _id }: Donation): Promise<{ data: Blob; name: string }> {
  // All services are taken before the first pause, because `inject()` fails after an `await`.
  const [texts, dates, names] = [inject(TranslateService), inject(DatesService), inject(LookupNames)];
  const given = await inject(DonateProjectsService).projectDonationInvoice(_id);
  const { receipt_number, payment_gateway_details: paid, transaction_type: type, proof } = given;
  // Translations go through the same escaping as values, so a `<` or `&` in them shows as text.
  const say = (key: string) => escapeMarkup(String(texts.instant(key)));
  // Rows without a value are dropped. A cash gift with no `proof` therefore has no lines for bank,
  // check number or transaction. The type falls back to its stored name if it has no translation.
  const rows = Object.entries({
    'DONATE_PROJECTS.RECEIPT_NUMBER': receipt_number,
    'DONATE_PROJECTS.DONOR': fullName(given.user_profile),
    'COMMON_PAGE_TITLES.DONATE_PROJECT': given.donate_project.donate_project_name,
    'DONATE_PROJECTS.AMOUNT_DONATED': moneyText(paid.TXNAMOUNT, given.currency_code),
    'DONATE_PROJECTS.DONATED_TIME': dates.dbTimezoneFormatWithHours(paid.TXNDATE),
    'BANK_DETAILS.TRANSACTION_TYPE': names.lookupLanguageTranslations(type.lookup_id) || type.lookup_name,
    'BANK_DETAILS.BANK_NAME': proof?.check_bank,
    'BANK_DETAILS.CHECK_NUMBER': proof?.check_number,
    'DONATE_PROJECTS.TRANSACTION_ID': proof?.TXNID,
  }).flatMap(([key, value]) => (value ? `<tr><th>${say(key)}</th><td>${escapeMarkup(value)}</td></tr>` : []));
  const page = `<!doctype html><html><meta charset="utf-8"><title>${say('DONATE_PROJECTS.RECEIPT')}</title>
<meta name="viewport" content="width=device-width, initial-scale=1">
<style>
  body { max-width: 36rem; margin: 3rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif }
  table { width: 100%; border-collapse: collapse }
  th, td { padding: 0.6rem 1rem 0.6rem 0; border-bottom: 1px solid #ccc; text-align: start }
</style>
<p>${escapeMarkup(given.enterprise.enterprise_name)}</p><h1>${say('DONATE_PROJECTS.RECEIPT')}</h1>
<table>${rows.join('')}</table><p>${say('DONATE_PROJECTS.THANKS')}</p></html>`;
  // Named after the receipt number, so receipt 1042 is saved as `receipt-1042.html`.
  return { data: new Blob([page], { type: 'text/html' }), name: `receipt-${receipt_number}.html` };
}
