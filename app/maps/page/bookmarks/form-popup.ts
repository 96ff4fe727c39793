/*
 * Shows one bookmark as a view, a menu or a form, depending on the mode it was made with. The mode
 * never changes: going from one to another means firing an event, upon which the control opens a
 * new popup. A sent form fires its event and stays open, so the control can either replace it or
 * show the alert on it. While the popup is open it follows its marker, which the user may drag.
 */
import L from 'leaflet';
import { LONGEST_BOOKMARK_NAME, type MapBookmark } from '../../../../domain/maps/map-bookmark.ts';
import { button, element } from '../dom.ts';
import { label, type LabelName } from '../storage.ts';
import { unique } from './bookmark-storage.ts';

export const modes = { CREATE: 1, UPDATE: 2, SHOW: 3, OPTIONS: 4 } as const;
export type Mode = (typeof modes)[keyof typeof modes];
export type BookmarkEvent = `bookmark:${'add' | 'edited' | 'show' | 'edit' | 'options' | 'remove'}`;

const FOCUS_MS = 250;
const ALERT_MS = 5000;

/** The popup on a bookmark's marker. It speaks to the control only by events on the map. */
export class FormPopup extends L.Popup {
  readonly marker: L.Marker;
  /** Made once, so that a form which is sent again adds no second bookmark. */
  readonly bookmarkId: string;
  readonly #mode: Mode;
  readonly #record: Partial<MapBookmark>;
  readonly #name = element('input');
  readonly #error = Object.assign(element('p', '', label('bookmarkexists')), { id: 'bookmarkId', hidden: true });
  #alertTimer?: ReturnType<typeof setTimeout>;

  /** It is not bound to the marker, since a bound popup closes when its marker is dragged. */
  constructor(mode: Mode, marker: L.Marker, record: Partial<MapBookmark>) {
    const anchor = L.point(marker.getIcon().options.popupAnchor ?? [0, 0]);
    // Leaflet adds the icon's anchor for bound popups, so here it is done by hand. An anchor of
    // [0, -40] and a default offset of [0, 7] make [0, -33].
    const offset = anchor.add(L.Popup.prototype.options.offset!);
    super({ className: 'bookmark-popup', minWidth: 160, offset, autoPanPaddingTopLeft: [8, 64] });
    this.marker = marker;
    this.bookmarkId = record.id ?? unique();
    this.#mode = mode;
    this.#record = record;
    // The input, the error line and the drag handlers are fields, which are set right after
    // super(), so they exist by now.
    const content = mode === modes.SHOW ? this.#view() : mode === modes.OPTIONS ? this.#menu() : this.#form();
    this.setLatLng(marker.getLatLng()).setContent(content);
  }

  override onAdd(map: L.Map): this {
    super.onAdd(map);
    this.marker.on(this.#dragging);
    setTimeout(
      () => this.getElement()?.querySelector<HTMLElement>('input, button')?.focus({ preventScroll: true }),
      FOCUS_MS,
    );
    return this;
  }
  override onRemove(map: L.Map): this {
    this.marker.off(this.#dragging);
    return super.onRemove(map);
  }

  showAlert(): void {
    Object.assign(this.#error, { hidden: false, role: 'alert' });
    // Each alert gets its full time. A second one after 3 seconds stays until second 8, rather
    // than vanishing at 5.
    clearTimeout(this.#alertTimer);
    this.#alertTimer = setTimeout(() => this.hideAlert(), ALERT_MS);
  }
  hideAlert(): void {
    this.#error.hidden = true;
  }

  /**
   * The popup is hidden during a drag and not closed, so the typed name survives. Afterwards it
   * moves to the marker's new place.
   */
  readonly #dragging = {
    dragstart: () => this.getElement()?.toggleAttribute('hidden', true),
    dragend: () => {
      this.getElement()?.removeAttribute('hidden');
      this.setLatLng(this.marker.getLatLng());
      this.#name.focus({ preventScroll: true });
    },
  };

  #fire(event: BookmarkEvent, data = this.#record): void {
    this._map.fire(event, { data });
  }

  /** The control replaces this popup, so the click must not go on to the map. */
  #entry(className: string, event: BookmarkEvent, icon: string, text?: LabelName): HTMLButtonElement {
    const chosen = () => {
      // Fires first, because a removed popup has no map to fire on. Where the control opens
      // another popup, this one is already gone and remove() does nothing more. For a removal,
      // which waits for the storage, it closes the popup straight away.
      this.#fire(event);
      this.remove();
    };
    const entry = button(className, chosen, element('i', `fas fa-${icon}`), text ? label(text) : '');
    entry.addEventListener('click', (click) => click.stopPropagation());
    return entry;
  }

  #view(): HTMLElement {
    const { bookmark_name, is_editable, is_removable } = this.#record;
    const menu = this.#entry('close menu-icon', 'bookmark:options', 'ellipsis-vertical');
    menu.ariaLabel = label('bookmarkmenu');
    return element(
      'div',
      'bookmarkpopup-view',
      element('h3', '', bookmark_name),
      (is_editable || is_removable) && menu,
    );
  }

  #menu(): HTMLElement {
    const { is_editable, is_removable } = this.#record;
    return element(
      'div',
      ['bookmark-options', is_editable && 'editable', is_removable && 'removable'].filter(Boolean).join(' '),
      is_editable && this.#entry('', 'bookmark:edit', 'pen', 'edit'),
      is_removable && this.#entry('', 'bookmark:remove', 'trash-can', 'remove'),
      this.#entry('', 'bookmark:show', 'xmark', 'cancel'),
    );
  }

  #form(): HTMLElement {
    const [isNew, placeholder] = [this.#mode === modes.CREATE, label('bookmarkname')];
    const value = this.#record.bookmark_name ?? '';
    Object.assign(this.#name, { placeholder, ariaLabel: placeholder, value, maxLength: LONGEST_BOOKMARK_NAME });
    const submit = element('button', 'action', isNew ? '+' : element('i', 'icon-checkmark fas fa-check'));
    submit.ariaLabel = label(isNew ? 'addbookmark' : 'save');
    const form = element('form', '', element('div', 'input-group', this.#name, submit), this.#error);
    const id = this.bookmarkId;
    // Submit covers both the button and the Enter key.
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      const bookmark_name = this.#name.value;
      // The toggle returns whether the class is now set, so a name of blanks gives true and the
      // form isn't sent.
      const isEmpty = this.#name.classList.toggle('has-error', !bookmark_name.trim());
      this.#name.ariaInvalid = String(isEmpty);
      if (isEmpty) return this.#name.focus();
      const { lat, lng } = this.marker.getLatLng();
      // Position and zoom are those at the moment of sending, after any drag.
      const values = { geo_coordinates: [lat, lng] as [number, number], zoom: this._map.getZoom(), bookmark_name, id };
      // The new values come last and replace the record's own, while its other fields are carried
      // along.
      this.#fire(isNew ? 'bookmark:add' : 'bookmark:edited', { ...this.#record, ...values });
    });
    return form;
  }
}
