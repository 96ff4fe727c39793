/*
 * Puts the bookmarks of the shown floor on the map as a control with a list and one popup. List
 * and popup don't change records themselves: they fire events or call actions, and the control
 * turns these into storage calls, then updates its records, the list and the popup from the
 * answer. Storage answers arrive later, when the control may have been taken off or added again.
 * Its methods therefore remember the list they started with and compare it before they show
 * anything.
 */
import L from 'leaflet';
import {
  bookmarkAt,
  bookmarkToFeature,
  fromGeoJSON,
  isDuplicate,
  type MapBookmark,
} from '../../../../domain/maps/map-bookmark.ts';
import { session } from '../../../core/session/session.ts';
import { showNotice } from '../dom.ts';
import { createIcon } from '../layer/facility-markers.ts';
import { keys, label, stored } from '../storage.ts';
import { BookmarkList } from './bookmark-list.ts';
import { BOOKMARK_STORE, engineType, shownFloor, Storage, type BookmarkStorage } from './bookmark-storage.ts';
import { FormPopup, modes, type Mode } from './form-popup.ts';

interface BookmarksOptions extends L.ControlOptions {
  readonly storage?: BookmarkStorage;
  /** Without a storage: false keeps the bookmarks only while the page is open. */
  readonly localStorage?: boolean;
}

const text = (key: string) => stored(key) ?? '';

/** What a bookmark is given once, when it is added. */
const origin = () => ({
  floor_name: shownFloor(),
  enterprise: {
    enterprise_id: String(session.selectedEnterpriseId),
    enterprise_name: session.selectedEnterpriseName,
    short_name: session.selectedEnterprise?.short_name ?? '',
  },
  user_profile: {
    user_profile_id: String(session.me || ''),
    f_name: text(keys.FIRST_NAME),
    l_name: text(keys.LAST_NAME),
  },
  device_id: text(keys.DEVICE_ID),
  is_deleted: false,
});

function bookmarkIcon(): L.DivIcon {
  const icon = createIcon('fa-bookmark', '#7c3aed', true);
  return L.divIcon({ ...icon.options, popupAnchor: [0, -40] });
}

/**
 * Unwraps the record from an event that was fired with { data }.
 */
const withData = (handler: (record: MapBookmark) => unknown) => (event: L.LeafletEvent) =>
  void handler((event as L.LeafletEvent & { data: MapBookmark }).data);

/** The named positions of the floor that is shown. Each adding to the map lists them afresh. */
export class Bookmarks extends L.Control {
  readonly bookmarkToFeature = bookmarkToFeature;
  readonly fromGeoJSON = fromGeoJSON;
  readonly #storage: BookmarkStorage;
  #records: MapBookmark[] = [];
  #map?: L.Map;
  #list?: BookmarkList;
  #popup?: FormPopup;
  /**
   * True while a save is under way, so that a form sent twice is stored once.
   */
  #isSaving = false;

  constructor({ storage, localStorage = true, position = 'topright' }: BookmarksOptions = {}) {
    super({ position });
    // Counts only when no storage was given. False selects the table in memory.
    const type = localStorage ? engineType.LOCALSTORAGE : engineType.GLOBALSTORAGE;
    this.#storage = storage ?? new Storage(BOOKMARK_STORE, type);
  }

  /**
   * The same object goes to on() and off(), so the handlers that are taken off are exactly those
   * that were put on.
   */
  readonly #events: Record<string, L.LeafletEventHandlerFn> = {
    'bookmark:new': (event) => {
      const at = (event as L.LeafletEvent & { geo_coordinates: L.LatLng }).geo_coordinates;
      this.#open(modes.CREATE, { is_editable: true, is_removable: true }, at);
    },
    'bookmark:add': withData((record) => this.#save('setItem', { ...record, ...origin() })),
    'bookmark:edited': withData((record) => this.#save('updateItem', record)),
    'bookmark:show': withData((record) => {
      this.#map!.setView(record.geo_coordinates, record.zoom, { animate: false });
      this.#open(modes.SHOW, record);
    }),
    'bookmark:edit': withData((record) => this.#open(modes.UPDATE, record)),
    'bookmark:options': withData((record) => this.#open(modes.OPTIONS, record)),
    'bookmark:remove': withData((record) => this.#remove(record)),
    resize: () => this.#list!.fit(this.#map!.getSize().y),
  };

  override onAdd(map: L.Map): HTMLElement {
    const list = new BookmarkList({
      show: (data) => {
        map.fire('bookmark:show', { data });
        this.collapse();
      },
      remove: (record) => void this.#remove(record),
      add: () => void this.#addAtCentre(map),
    });
    // A new list for each adding. Its identity tells a waiting answer whether it still belongs to
    // what is shown.
    this.#list = list;
    this.#map = map.on(this.#events);
    list.fit(map.getSize().y);
    this.#records = [];
    void this.reload();
    return list.container;
  }

  /** Lists what the storage holds now. */
  async reload(): Promise<void> {
    const list = this.#list;
    const listed = await this.#storage.getAllItems();
    // An answer for an earlier list is dropped, since it may be for another floor. Undefined means
    // that the storage failed, and then the present rows stay.
    if (!list || list !== this.#list || !listed) return;
    this.#records = listed;
    list.show(listed);
  }

  override onRemove(map: L.Map): void {
    map.off(this.#events);
    this.#popup?.remove();
    // Clearing the list also makes saves and reloads that still wait drop their results.
    this.#map = this.#list = undefined;
  }

  expand(): void {
    this.#list?.setExpanded(true);
  }
  collapse(): void {
    this.#list?.setExpanded(false);
  }
  getData(): readonly MapBookmark[] {
    return this.#records;
  }
  toGeoJSON() {
    return { type: 'FeatureCollection', features: this.#records.map(bookmarkToFeature) };
  }

  /** One popup at a time, each on a marker that goes with it. */
  #open(mode: Mode, record: Partial<MapBookmark>, at: L.LatLngExpression = record.geo_coordinates!): void {
    // Closing the old popup runs its remove handler at once, which takes its marker away before
    // the new one is made.
    this.#popup?.remove();
    // The form reads the position from its marker when it is sent, so dragging makes sense in
    // these two modes only.
    const draggable = mode === modes.CREATE || mode === modes.UPDATE;
    const options = { icon: bookmarkIcon(), draggable, riseOnHover: true, keyboard: false, zIndexOffset: 1000 };
    const marker = L.marker(at, options).addTo(this.#map!);
    const popup = (this.#popup = new FormPopup(mode, marker, record));
    popup.openOn(this.#map!).once('remove', () => {
      marker.remove();
      // A popup that has already been replaced must not clear its successor.
      if (this.#popup === popup) this.#popup = undefined;
    });
  }

  async #addAtCentre(map: L.Map): Promise<void> {
    this.#popup?.remove();
    this.collapse();
    const centre = map.getCenter();
    // Asks the storage, not the records in hand. A bookmark that is already at the centre is
    // edited instead of a second one being added there. It is passed as a copy, because the
    // storage may hand out the very object it keeps.
    const found = bookmarkAt([centre.lat, centre.lng], (await this.#storage.getAllItems()) ?? []);
    if (found) map.fire('bookmark:edit', { data: structuredClone(found) });
    else map.fire('bookmark:new', { geo_coordinates: centre });
  }

  /** A form that can't be saved stays open with what was typed. */
  async #save(operation: 'setItem' | 'updateItem', record: MapBookmark): Promise<void> {
    if (this.#isSaving) return;
    this.#isSaving = true;
    // Taken before the first wait, so that the alert reaches the form that was sent and not a
    // popup opened since.
    const [list, form] = [this.#list, this.#popup];
    try {
      const listed = (await this.#storage.getAllItems()) ?? this.#records;
      if (isDuplicate(record, listed)) return form?.showAlert();
      const saved = await this.#storage[operation](record.id, record);
      if (!saved) return showNotice(label('bookmarkfailed'));
      // The record is saved by now, but the list it was meant for is gone.
      if (!list || list !== this.#list) return;
      this.#map!.fire('bookmark:saved', { data: saved });
      // The saved record comes last and wins over an older one with its id, yet keeps that one's
      // place: a, b, c with a new b stays a, b, c. An unknown id goes to the end.
      this.#records = [...new Map([...listed, saved].map((one) => [one.id, one])).values()];
      list.show(this.#records);
      // The stored record has the server's id, which a later change needs.
      this.#open(modes.SHOW, saved);
    } finally {
      this.#isSaving = false;
    }
  }

  async #remove(record: MapBookmark): Promise<void> {
    // Only undefined is a failure. Null means that there was no such record, and it is then taken
    // off the list as well.
    if ((await this.#storage.removeItem(record.id, record)) === undefined) return showNotice(label('bookmarkfailed'));
    this.#records = this.#records.filter(({ id }) => id !== record.id);
    this.#map?.fire('bookmark:removed', { data: record });
    if (this.#popup?.bookmarkId === record.id) this.#popup.remove();
    this.#list?.fadeOut(record.id);
  }
}
