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
  const navigate = vi.fn();
  const getStaticContentJson = async () => ({ facility_name: 'Tower #2', floorsData });
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: { navigate } },
      { provide: Locator, useValue: {} },
      { provide: FacilitiesService, useValue: { getStaticContentJson } },
    ],
  });
  localStorage.setItem(keys.SELECTED_ENTERPRISE, '1');
  localStorage.setItem(keys.BUILDING_CODE, 'MAIN');
  return { group: TestBed.inject(GroupLocate), navigate };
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

it('hands nothing over for a stop on a floor that the building lacks', async () => {
  const { group, navigate } = setUp();
  await expect(group.cartAddedAssetsLocateOffline([stop(7, 99, 'Roof')])).rejects.toThrow('no floor');
  expect(navigate).not.toHaveBeenCalled();
  expect(localStorage.getItem(keys.LC_SINGLE_FLEET)).toBeNull();
});
