import { linkedMarkup } from '../../../domain/records/linked-text.ts';
import { safeMarkup } from '../../core/markup/safe-markup.ts';

/** Sanitised markup in which addresses and telephone numbers are links. Tags and existing links stay as they are. */
export function linkify(markup: string): string {
  const template = document.createElement('template');
  template.innerHTML = safeMarkup(markup);
  const walker = document.createTreeWalker(template.content, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) texts.push(walker.currentNode as Text);
  for (const text of texts.filter(({ parentElement }) => !parentElement?.closest('a'))) {
    const linked = document.createElement('template');
    // The editor writes blanks as non-breaking ones.
    linked.innerHTML = linkedMarkup(text.data.replaceAll('\u00a0', ' '));
    text.replaceWith(linked.content);
  }
  return template.innerHTML;
}
