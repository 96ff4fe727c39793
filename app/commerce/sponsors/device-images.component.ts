import { Component, computed, inject } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import type { DeviceImage } from '../../../domain/commerce/sponsor-banner.ts';
import { POSITIONS } from '../../../domain/commerce/sponsor-campaign-configuration.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { ImageFieldComponent } from '../../framework/files/image-field.component.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';
import { TranslatePipe } from '@ngx-translate/core';

/** A line while it is edited: its folder gives way to the file that was picked. */
type Picked = Omit<DeviceImage, 'banner_media_file_path'> & { readonly banner_media_file_path?: string | File };

/** A banner's pictures for each position, on one tab for each of its device types. */
@Component({
  selector: 'app-device-images',
  imports: [ImageFieldComponent, MatTabsModule, TranslatePipe],
  template: `
    <details open>
      <summary>Banner Images for other devices</summary>
      @if (!field().locked()) {
        <p>{{ 'SPONSOR_BANNERS.DEVICE_IMAGES_HINT' | translate }}</p>
      }
      <mat-tab-group mat-stretch-tabs="false" animationDuration="0ms" preserveContent>
        @for (device of bannersForOtherDevices(); track device.device_type) {
          <mat-tab [label]="device.name">
            <div class="positions">
              @for (place of device.positions; track place.position) {
                <app-image-field
                  frame="free"
                  [id]="device.device_type + '_' + place.position"
                  [label]="'BANNER_POSITIONS.' + place.position"
                  [picture]="place.image"
                  [file]="place.imageFile"
                  [disabled]="field().locked()"
                  (valueChange)="take(device.device_type, place.position, $event.value)"
                />
              } @empty {
                <p>{{ 'SPONSOR_BANNERS.NO_DEVICE_IMAGES' | translate }}</p>
              }
            </div>
          </mat-tab>
        }
      </mat-tab-group>
    </details>
  `,
  styles: `
    summary {
      font-weight: 600;
      cursor: pointer;
    }
    p {
      margin: 4px 0;
      color: var(--muted-text-color);
    }
    .positions {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(150px, 1fr));
      gap: 16px 8px;
      padding-top: 16px;
    }
    @media (min-width: 768px) {
      .positions {
        grid-template-columns: repeat(auto-fill, minmax(208px, 1fr));
      }
    }
  `,
})
export class DeviceImagesComponent extends BoundControl {
  readonly #names = inject(LookupNames);
  readonly #images = computed(() => (this.field().value() || []) as readonly Picked[]);
  readonly #stored = computed(() => (this.field().form().place().record?.['device_images'] || []) as readonly Picked[]);

  protected readonly bannersForOtherDevices = computed(() =>
    ((this.field().form().get('device_types') || []) as LookupRef[]).map(({ lookup_id, lookup_name: device_type }) => ({
      device_type,
      name: this.#names.lookupLanguageTranslations(lookup_id) || device_type,
      positions: POSITIONS.map((position) => {
        const { banner_media_file_path: path, banner_media_file_name: name } =
          this.#images().find(at(device_type, position)) ?? {};
        return {
          position,
          image: typeof path === 'string' && name ? `${path}/${name}` : '',
          imageFile: path instanceof File ? path : undefined,
        };
      }).filter(({ image }) => image || !this.field().locked()),
    })),
  );

  /** `null` removes the picture; `undefined` goes back to the stored one. */
  protected take(device_type: string, position: string, file: File | null | undefined): void {
    const isHere = at(device_type, position);
    const stored = this.#stored().find(isHere);
    const image = file ? { ...stored, device_type, position, banner_media_file_path: file } : file !== null && stored;
    this.field().change([...this.#images().filter((other) => !isHere(other)), ...(image ? [image] : [])]);
  }
}

const at = (device_type: string, position: string) => (image: Picked) =>
  image.device_type === device_type && image.position === position;
