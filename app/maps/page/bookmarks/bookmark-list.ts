/*
 * Draws the bookmark button with its folding list and passes what is clicked to the actions it was
 * given. It stores nothing: its owner calls show() with the full set of records, or fadeOut() for
 * one that was removed. The rows are kept by bookmark id, and their number also tells whether the
 * next set has grown.
 */
import L from 'leaflet';
import type { MapBookmark } from '../../../../domain/maps/map-bookmark.ts';
import { hideFacilitiesBox } from '../controls/map-controls.ts';
import { button, element } from '../dom.ts';
import { label } from '../storage.ts';

const FADE_MS = 250;

interface ListActions {
  show(record: MapBookmark): void;
  remove(record: MapBookmark): void;
  add(): void;
}

/** The bookmark icon, and the list that it opens. */
export class BookmarkList {
  readonly container: HTMLElement;
  readonly #actions: ListActions;
  readonly #heading = element('h5', 'bookmark-title', label('mapBookMarks'));
  readonly #empty = element('div', 'bookmark-item bookmarks-empty', label('nobookmarks'));
  readonly #list = element('div', 'bookmarks-list', this.#heading);
  readonly #wrapper = element('div', 'bookmarks-list-wrapper', this.#list);
  readonly #header = Object.assign(element('button', 'bookmarks-header'), { type: 'button', ariaExpanded: 'false' });
  #rows = new Map<string, HTMLElement>();

  constructor(actions: ListActions) {
    this.#actions = actions;
    const title = label('mapBookMarks');
    const icon = Object.assign(element('i', 'bookmarks-icon fas fa-bookmark'), { title });
    Object.assign(this.#header, { ariaLabel: title }).append(element('span', 'bookmarks-icon-wrapper', icon));
    const add = this.#button('add-bookmark-button', actions.add, element('span', 'plus', '+'), label('addbookmark'));
    const panel = element('div', 'bookmarks-container list-with-button card', this.#wrapper, add);
    this.container = element('div', 'leaflet-bookmarks-control card', this.#header, panel);
    // Keeps clicks and scrolling in the list from moving or zooming the map beneath.
    L.DomEvent.disableClickPropagation(this.container).disableScrollPropagation(this.container);
    this.container.addEventListener('click', ({ target }) => {
      hideFacilitiesBox();
      // A click on the icon or in the list folds or unfolds it, one on the panel's bare edge
      // doesn't. The buttons stop their clicks before they get here.
      if (target !== panel) this.setExpanded(!this.container.classList.contains('expanded'));
    });
  }

  setExpanded(isExpanded: boolean): void {
    this.container.classList.toggle('expanded', isExpanded);
    this.#header.ariaExpanded = String(isExpanded);
  }

  fit(mapHeight: number): void {
    // The smaller value wins: a map 600 pixels high allows 360, one of 200 allows 100. The two are
    // equal at a height of 250.
    this.#wrapper.style.maxHeight = `${Math.min(0.6 * mapHeight, mapHeight - 100)}px`;
  }

  show(records: readonly MapBookmark[]): void {
    // Must be read before the rows are replaced, since it compares with the old number. An open
    // list shows the new row itself and needs no animation.
    const hasGrown = records.length > this.#rows.size;
    this.#rows = new Map(records.map((record) => [record.id, this.#row(record)]));
    this.#list.replaceChildren(this.#heading, ...(records.length ? this.#rows.values() : [this.#empty]));
    const { classList } = this.container;
    if (!hasGrown || classList.contains('expanded')) return;
    classList.add('bookmark-added-animation');
    setTimeout(() => classList.remove('bookmark-added-animation'));
  }

  fadeOut(id: string): void {
    const row = this.#rows.get(id);
    if (!row) return;
    // An inert row can't hold the focus, so keyboard users are moved to the header first.
    if (row.contains(document.activeElement)) this.#header.focus();
    // The row is forgotten at once but leaves the page after the fade, so the count is right
    // meanwhile. Being inert, it can't be clicked a second time.
    this.#rows.delete(id);
    Object.assign(row, { inert: true }).style.opacity = '0';
    if (!this.#rows.size) this.#list.append(this.#empty);
    setTimeout(() => row.remove(), FADE_MS);
  }

  /** Its click doesn't open or close the list. */
  #button(...made: Parameters<typeof button>): HTMLButtonElement {
    const one = button(...made);
    one.addEventListener('click', (event) => event.stopPropagation());
    return one;
  }

  #row(record: MapBookmark): HTMLElement {
    const remove = this.#button('bookmark-remove close', () => this.#actions.remove(record), '×');
    remove.ariaLabel = `${label('remove')}: ${record.bookmark_name}`;
    const name = this.#button('bookmark-name', () => this.#actions.show(record), record.bookmark_name);
    const row = element('div', 'bookmark-item', remove, name);
    row.dataset['id'] = record.id;
    return row;
  }
}
