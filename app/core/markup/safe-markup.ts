import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import DOMPurify, { type Config } from 'dompurify';
import { HARMLESS_MARKUP } from '../../../domain/records/harmless-markup.ts';

/** The attribute of links that lead into another enterprise; its value is the enterprise as JSON text. */
export const SWITCH_ENTERPRISE = 'switchEnterpriseDetails';

const LINK = ['href', 'class', 'id', SWITCH_ENTERPRISE.toLowerCase()];
const KINDS = {
  /** What people write: text with its formats, links, lists and pictures. */
  text: HARMLESS_MARKUP,
  /** A value in a list: the links and marked words that pages put there. */
  cell: {
    ALLOWED_TAGS: ['a', 'span', 'b', 'strong', 'i', 'em', 'u', 's', 'br', 'p', 'div', 'ul', 'ol', 'li'],
    ALLOWED_ATTR: [],
    ADD_ATTR: (attribute: string, tag: string) =>
      tag === 'a' ? LINK.includes(attribute) : tag === 'span' && attribute === 'class',
    ADD_URI_SAFE_ATTR: [SWITCH_ENTERPRISE.toLowerCase()],
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  },
} satisfies Readonly<Record<string, Config>>;
export type MarkupKind = keyof typeof KINDS;

/** Where these stand inside each other, the page is drawn anew for each of them: a few dozen keep it busy for minutes. */
const HEAVY_STYLES = ['filter', 'backdrop-filter', 'columns', 'column-count', 'column-width'];
/** Of a style's value, without its pictures. Thousands of shadows or gradients take as long. */
const LONGEST_STYLE = 200;

DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  if (!element.hasAttribute('style')) return;
  const { style } = element as HTMLElement;
  const isLong = (name: string) =>
    style.getPropertyValue(name).replace(/url\("(?:[^"\\]|\\.)*"\)/g, '').length > LONGEST_STYLE;
  for (const name of [...HEAVY_STYLES, ...[...style].filter(isLong)]) style.removeProperty(name);
});

/** Fast path for the hundreds of links and lines that the app itself builds for lists: these need no sanitising. */
const OWN_MARKUP =
  /^(?:[^<]|<span class="[\w -]*">|<\/span>|<a class="enable" id="[^"<]*" href="\/[^"<]*">[^<]*<\/a>)*$/;

/** Sanitises markup from records. */
export const safeMarkup = (markup: string, kind: MarkupKind = 'text'): string =>
  OWN_MARKUP.test(markup) ? markup : DOMPurify.sanitize(markup, KINDS[kind]);

/** For `[innerHTML]`, which would otherwise drop the attributes that links of lists need. */
@Pipe({ name: 'safeMarkup' })
export class SafeMarkupPipe implements PipeTransform {
  readonly #trust = inject(DomSanitizer);

  transform(markup: string | null | undefined, kind?: MarkupKind): SafeHtml {
    return this.#trust.bypassSecurityTrustHtml(markup ? safeMarkup(markup, kind) : '');
  }
}
