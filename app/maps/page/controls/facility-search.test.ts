/*
 * Plays the search by facility type through from typing to the tour, with real markers on a
 * Leaflet map and only the tour itself mocked. The same search is made twice. During the first
 * wait the floor changes and no tour may follow; during the second it stays, and the tour must get
 * the start and both classrooms.
 */
import L from 'leaflet';
import { afterEach, expect, it, vi } from 'vitest';
import { pointAt } from '../../../../domain/facilities/sites/floors-data.ts';
import { mapKeys as keys } from '../../../../domain/maps/map-keys.ts';
import type { GeoAreaLayer } from '../layer/geo-area-layer.ts';

/**
 * Vitest moves `vi.mock` above the imports, so a function that its factory uses has to be hoisted
 * too.
 */
const showTour = vi.hoisted(() => vi.fn());
vi.mock('../tours.ts', () => ({ showTour, continueTourLater: vi.fn() }));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  localStorage.clear();
});

it('a search by type leads to the facilities of an ordinary type, unless another floor is shown by then', async () => {
  // What jsdom lacks.
  vi.stubGlobal('CSS', { supports: () => true });
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  Element.prototype.scrollIntoView = vi.fn();
  localStorage.setItem(keys.SEARCH_WITH, 'facilityType');
  document.body.innerHTML = '<div id="mapid"></div><div id="notice"></div><div id="confirm"></div>';
  // The search module asks for the searched property once, while it loads, so the setting has to
  // be stored before these imports run.
  const [{ page }, { createSearchControl }, { pointToLayer }] = [
    await import('../page-state.ts'),
    await import('./facility-search.ts'),
    await import('../layer/facility-markers.ts'),
  ];
  // Typing "class" matches the two classrooms and not the office. Their shared type makes one
  // suggestion, and their points [0, 0] and [1, 1] become the stops.
  const markers = ['L40-Classroom', 'L40-Classroom', 'L50-Office'].map((facilityType, i) => {
    const properties = { facilityType, FacilityTypeBackgroundColor: 'red', iconName: 'fa-door', level: 'Ground' };
    const geometry = pointAt([i, i]);
    return pointToLayer({ type: 'Feature', facilityId: i, geometry, properties }, [i, i])!;
  });
  const map = L.map('mapid').setView([0, 0], 18);
  const layer = Object.assign(L.featureGroup().addTo(map), {
    map,
    markers,
    floorToShow: 'Ground',
    gaFloors: ['Ground'],
    gaFloorPathUrls: {},
    specialPOIs: {},
    markerOf: (id: number) => markers[id],
  });
  Object.assign(page, { map, building: {}, start: [5, 5], thisGeoArea: layer as unknown as GeoAreaLayer });
  createSearchControl();
  vi.useFakeTimers();
  const search = () => {
    const box = document.querySelector<HTMLInputElement>('.search input')!;
    box.value = 'class';
    box.dispatchEvent(new Event('input'));
    document.querySelector<HTMLElement>('[role=option]')!.click();
    // Ten milliseconds let the async pick finish, but are far from the 3000 after which the tour
    // starts.
    return vi.advanceTimersByTimeAsync(10);
  };
  await search();
  layer.floorToShow = 'First';
  await vi.advanceTimersByTimeAsync(4000);
  expect(showTour).not.toHaveBeenCalled();
  layer.floorToShow = 'Ground';
  await search();
  await vi.advanceTimersByTimeAsync(4000);
  expect(showTour).toHaveBeenCalledExactlyOnceWith(
    [5, 5],
    [
      [0, 0],
      [1, 1],
    ],
    true,
  );
});
