import { inject, Injectable } from '@angular/core';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { typeWordOf } from '../../domain/facilities/sites/facility-type.ts';
import type { MapFeature } from '../../domain/maps/map-features.ts';
import { mapKeys as keys } from '../../domain/maps/map-keys.ts';
import { isMapLink } from '../../domain/maps/popup-rows.ts';
import { LocalStorageUtils, stored, storedObject } from '../core/local-storage.ts';
import { LoggerService } from '../core/logger.ts';
import { session } from '../core/session/session.ts';
import { FacilitiesService } from '../facilities/index.ts';
import { PersonActions } from '../social/index.ts';
import { MapInputs } from './map-inputs.ts';
import { RecordRequests } from './record-requests.ts';

const CALL_HISTORY = '/callrecords/list';

/** Reads a key and removes it: a request is answered once. */
function take(key: string): string | undefined {
  const value = stored(key);
  LocalStorageUtils.removeValue(key);
  return value;
}

/** Does what the map page asks of the app. The page writes its request into storage, then fires "custom-event". */
@Injectable()
export class MapRequests {
  readonly #router = inject(Router);
  readonly #dialogs = inject(MatDialog);
  readonly #facilities = inject(FacilitiesService);
  readonly #logger = inject(LoggerService);
  readonly #records = inject(RecordRequests);
  readonly #people = inject(PersonActions);
  readonly #inputs = inject(MapInputs);

  async dispatchEvent(): Promise<void> {
    try {
      const request = this.#records.take();
      if (request) await this.#records.answer(request);
      else if (take(keys.PANORAMA)) await this.#showPanorama();
      else if (take(keys.ASSET_DETAILS)) await this.#showDetails();
      else if (take(keys.MESSAGE_DETAILS)) await this.#showPerson((user_id) => this.#people.chat({ user_id }));
      else if (take(keys.CALL_DETAILS)) await this.#router.navigateByUrl(CALL_HISTORY);
      else if (take(keys.PEOPLE_DETAILS)) await this.#showPerson((id) => this.#people.profile(id));
      else if (stored(keys.NAVIGATE) === 'true') await this.#findOwnFloor();
    } catch (error) {
      this.#logger.setLoggerError('MapRequests', 'dispatchEvent', error);
    }
  }

  /** A message of the map's own frame. On a kiosk it is all that announces a request for details. */
  posted(message: unknown): void {
    const asksForDetails = (message as { goto?: unknown } | null)?.goto === 'assetDetails';
    if (asksForDetails && stored(keys.KIOSK_DEVICE) === 'true') void this.#showDetails();
  }

  async #showDetails(): Promise<void> {
    const type = storedObject<MapFeature>(keys.FLEET_DETAILS)?.properties.facilityType;
    this.#inputs.keepFloor();
    if (type) await this.#router.navigate(['/facilitiesui/facilitiesui', typeWordOf(type), 'view']);
  }

  async #showPerson(open: (profileId: number) => Promise<unknown>): Promise<void> {
    const id = storedObject<MapFeature>(keys.FLEET_DETAILS)?.user_profile_id;
    if (id) await open(id);
  }

  /** A facility's link to a street view, or else the enterprise's own picture. */
  async #showPanorama(): Promise<void> {
    const link = take(keys.FLEET_LOCATE) && take(keys.FLEET_360_IMAGE);
    if (link) return void (isMapLink(link) && window.open(link, '_blank', 'noopener'));
    const picture = stored(keys.ANGLE_360_IMAGE);
    if (!picture) return;
    const { PanoramaDialogComponent } = await import('./panorama-dialog.component.ts');
    this.#dialogs.open(PanoramaDialogComponent, {
      data: (session.filesUrl ?? '') + picture,
      width: '960px',
      maxWidth: 'calc(100vw - 16px)',
    });
  }

  /** A position has no floor; a person who is checked in at an event is on that event's. */
  async #findOwnFloor(): Promise<void> {
    const { currentFloor } = await this.#facilities.getBuildingId(session.me, 'userprofiles');
    if (currentFloor) LocalStorageUtils.storeValue(keys.FROM_FLOOR, currentFloor);
  }
}
