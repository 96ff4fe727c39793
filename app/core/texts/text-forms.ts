import { listedName } from '../../../domain/records/person.ts';
import { Injectable } from '@angular/core';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { readUserAgent } from '../platform/device-facts.ts';

const LINK = /\bhttps?:\/\/[^\s<>"']+[^\s<>"'.,;:!?)]/g;
const COORDINATES = /^-?[\d.]+,-?[\d.]+$/;
const GOLDEN_ANGLE = 137.508;

/** Formatters for names, amounts and texts. */
@Injectable({ providedIn: 'root' })
export class TextForms {
  readonly #titles = new Map<string, string>();

  changeUserNameFormat(person: { f_name?: string; l_name?: string } | undefined): string {
    return listedName(person);
  }
  getListIconAltText(name: string): string {
    return name ? `Picture of ${name}` : '';
  }

  /** A calm colour under white letters, the same on every visit. Neighbouring ids get hues far apart. */
  getDynamicColor(key: string | number): string {
    const seed = Number(key) || [...String(key)].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 65_521, 7);
    return `oklch(0.5 0.09 ${Math.round((seed * GOLDEN_ANGLE) % 360)})`;
  }

  /** With thousands separators; a number as second argument sets the decimals, a text is appended. */
  numberWithCommas(amount: number | string | undefined, form: number | string = ''): string {
    if (amount === undefined || amount === '' || amount === null) return '';
    const number = Number(amount);
    if (!Number.isFinite(number)) return String(amount);
    const [whole = '', decimals] = (typeof form === 'number' ? number.toFixed(form) : String(number)).split('.');
    const grouped = whole.replace(/\B(?=(\d{3})+(?!\d))/g, ',');
    return `${grouped}${decimals ? `.${decimals}` : ''}${typeof form === 'string' ? form : ''}`;
  }

  strip(markup: string): string {
    return new DOMParser().parseFromString(markup, 'text/html').body.textContent ?? '';
  }
  /** Markup: the text with its links made clickable and everything else escaped. */
  linkify(text: string): string {
    let end = 0;
    let markup = '';
    for (const match of text.matchAll(LINK)) {
      const link = escapeMarkup(match[0]);
      markup += `${escapeMarkup(text.slice(end, match.index))}<a href="${link}" target="_blank" rel="noopener noreferrer">${link}</a>`;
      end = match.index + match[0].length;
    }
    return markup + escapeMarkup(text.slice(end));
  }
  shuffle<T>(entries: readonly T[]): T[] {
    const shuffled = [...entries];
    for (let i = shuffled.length - 1; i > 0; i--) {
      const j = Math.floor(Math.random() * (i + 1));
      [shuffled[i], shuffled[j]] = [shuffled[j]!, shuffled[i]!];
    }
    return shuffled;
  }

  dataURItoImgBlob(dataUri: string, type: string): File {
    const bytes = Uint8Array.from(atob(dataUri.slice(dataUri.indexOf(',') + 1)), (sign) => sign.charCodeAt(0));
    return new File([bytes], `image.${type.split('/')[1] ?? 'jpeg'}`, { type });
  }
  /** The file types that an extension set accepts. */
  getExtension(set: object): string[] {
    const types = Object.keys(set).find((name) => name !== '0') ?? '';
    return types.split(',').map((type) => type.trim());
  }
  getPaginator(entries: readonly unknown[] | undefined): number {
    return entries?.length ?? 0;
  }
  /** A search of the device's maps application for "latitude,longitude" or an address. */
  getLocationMapUrl(place: string): [url: string, target: string] {
    const search = encodeURIComponent(place);
    // The system takes this scheme over, so the app's page stays.
    if (readUserAgent(navigator.userAgent).os === 'iOS') return [`maps://maps.apple.com/?q=${search}`, '_self'];
    const target = COORDINATES.test(place) ? '_blank' : '_system';
    return [`https://www.google.com/maps/search/?api=1&query=${search}`, target];
  }

  setCurrentPageTitle(title: string, recordId: string | number): void {
    this.#titles.set(String(recordId), title);
  }
  getCurrentPageTitle(recordId: string | number): string {
    return this.#titles.get(String(recordId)) ?? '';
  }
}
