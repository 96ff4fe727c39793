import dayjs from 'dayjs';
import { dateLocale } from '../../../domain/dates/date-locale.ts';
import { byId } from './dom.ts';

/** The app's fonts, icons and theme. The styles of its components have no id. */
const SHEETS = 'link[rel=stylesheet], style[id]';

let copies: HTMLElement[] = [];
let copied = '';

async function copySheets(): Promise<void> {
  const sheets = [...parent.document.head.querySelectorAll<HTMLElement>(SHEETS)];
  const source = sheets.map((sheet) => sheet.outerHTML).join();
  if (source === copied) return;
  const outdated = copies;
  copied = source;
  copies = sheets.map((sheet) => {
    const copy = document.importNode(sheet, true);
    if (sheet.tagName === 'LINK') copy.setAttribute('href', (sheet as HTMLLinkElement).href);
    return copy;
  });
  const loaded = copies
    .filter(({ tagName }) => tagName === 'LINK')
    .map((link) => new Promise((done) => (link.onload = link.onerror = done)));
  byId('map-styles').before(...copies);
  await Promise.all(loaded);
  for (const sheet of outdated) sheet.remove();
  const root = document.documentElement;
  root.classList.toggle('dark', getComputedStyle(root).colorScheme === 'dark');
}

/** Gives the page the app's look and language, and keeps the look when the person changes the theme. */
export async function followAppTheme(): Promise<void> {
  if (parent === window) return;
  document.documentElement.lang = parent.document.documentElement.lang;
  dayjs.locale(dateLocale(document.documentElement.lang));
  const observer = new MutationObserver(() => void copySheets());
  observer.observe(parent.document.head, { childList: true, subtree: true, attributeFilter: ['href'] });
  addEventListener('pagehide', () => observer.disconnect());
  await copySheets();
}
