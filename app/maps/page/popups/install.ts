/*
 * Fills the `popups` hooks with the functions that other modules call through them, and reloads
 * the map when stored records change.
 */
import { createBookmarkControl, createLocalBookmarkControl } from '../bookmarks/server-storage.ts';
import { popups, type Popups } from '../hooks.ts';
import { page } from '../page-state.ts';
import { keys } from '../storage.ts';
import { getDirections, navigation, toggledirections } from './directions.ts';
import { displayMapPopup } from './info-popup.ts';
import { getReviews } from './marker-clicks.ts';

Object.assign(popups, {
  displayMapPopup,
  getReviews,
  navigation,
  getDirections,
  toggledirections,
  createBookmarkControl,
  createLocalBookmarkControl,
} satisfies Popups);

// Browsers send this event to the origin's other documents, not to the one that wrote the value.
addEventListener('storage', ({ key }) => {
  if (key !== keys.RECORDS_CHANGED || !page.thisGeoArea) return;
  page.infopopup?.remove();
  void page.thisGeoArea.updateMap();
});
