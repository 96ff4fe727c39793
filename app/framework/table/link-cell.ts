import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { SWITCH_ENTERPRISE } from '../../core/markup/safe-markup.ts';

/** What a cell shows for a text that leads somewhere; the table follows it without leaving the app. */
export function linkCell(text: string, id: string, route: string, query?: object): string {
  const keys = Object.entries(query ?? {}).filter(([, value]) => value !== '' && value !== undefined && value !== null);
  const target = keys.length
    ? `${route}?${new URLSearchParams(keys.map(([key, value]) => [key, String(value)]))}`
    : route;
  return `<a class="enable" id="${escapeMarkup(id)}" href="${escapeMarkup(target)}">${escapeMarkup(text)}</a>`;
}

/** The name of an enterprise that the person can change to. */
export const enterpriseCell = (text: string, id: string, enterprise: object): string =>
  `<a class="enable" id="${escapeMarkup(id)}" href="#" ${SWITCH_ENTERPRISE}="${escapeMarkup(JSON.stringify(enterprise))}">${escapeMarkup(text)}</a>`;
