import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { afterEach, expect, it, vi } from 'vitest';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import type { TripCartEntry } from '../../../domain/facilities/trips/trip.ts';
import { FacilitiesService } from '../sites/facilities-service.ts';
import { Locator } from '../sites/locator.ts';
import { GroupLocate } from './group-locate.ts';

const stop = (facilityId: number, floor: number, level: string) =>
  ({ facilityId, floor_plan_facilityObj: floor, properties: { level } }) as TripCartEntry;
const floorsData = [4, 5].map((_id) => ({ _id, floor_plan_facilityObj: _id }));

function setUp() {
  const [navigate, locate] = [vi.fn(), vi.fn()];
  const getStaticContentJson = async () => ({ facility_name: 'Tower #2', floorsData });
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: { navigate } },
      { provide: Locator, useValue: { locate } },
      { provide: FacilitiesService, useValue: { getStaticContentJson } },
    ],
  });
  localStorage.setItem(keys.SELECTED_ENTERPRISE, '1');
  localStorage.setItem(keys.BUILDING_CODE, 'MAIN');
  return { group: TestBed.inject(GroupLocate), navigate, locate };
}

afterEach(() => {
  TestBed.resetTestingModule();
  vi.useRealTimers();
  localStorage.clear();
});

it.each([
  ['the floor that the person is found on', 'Ground', 50, true],
  ["the first stop's floor, from an exact position", undefined, 10.9, true],
  ["the first stop's floor, without a coarse position", undefined, 11, false],
])('starts the route on %s', async (_, fromFloor, accuracy, keepsPosition) => {
  vi.useFakeTimers();
  const { group, navigate } = setUp();
  localStorage.setItem(keys.CURRENT_POSITION, JSON.stringify({ accuracy }));
  void group.cartAddedAssetsLocateOffline([stop(7, 5, 'First'), stop(8, 4, 'Ground'), stop(9, 5, 'First')]);
  await vi.advanceTimersByTimeAsync(250);
  expect(navigate).not.toHaveBeenCalled();
  if (fromFloor) localStorage.setItem(keys.FROM_FLOOR, fromFloor);
  await vi.advanceTimersByTimeAsync(fromFloor ? 60 : 260);
  expect(navigate).toHaveBeenCalledWith(['/maps/maps/list'], { info: 'trip' });
  expect(localStorage.getItem('fcurrentfloorname')).toBe(fromFloor ?? 'First');
  expect(localStorage.getItem('multifloorselectedAssets')).toBe('["First","Ground"]');
  expect(localStorage.getItem(keys.CURRENT_POSITION) !== null).toBe(keepsPosition);
  expect(localStorage.getItem('mapURL')).toBe(
    '?ut=locate&sr=lcsinglefleet&pn=cartaddedassets&fp=true&cfn=fcurrentfloorname&cfid=7&cufloorid=5&cfleetid=7&cbn=Tower  2&api=local&eid=1',
  );
});

it('shows the first stop alone when the building has no plan of its floor', async () => {
  const { group, navigate, locate } = setUp();
  await group.cartAddedAssetsLocateOffline([stop(7, 99, 'Roof')]);
  expect(locate).toHaveBeenCalledWith(7);
  expect(navigate).not.toHaveBeenCalled();
  expect(localStorage.getItem(keys.LC_SINGLE_FLEET)).toBeNull();
});
