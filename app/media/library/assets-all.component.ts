import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { relatedOne, TAG_KEYS, tagKinds, tagName } from '../../../domain/media/asset-tags.ts';
import { ASSET_TYPES, digitalAsset } from '../../../domain/media/digital-asset.ts';
import type { KeptPage } from '../../core/navigation/route-reuse.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { MediaGridComponent } from './cards/media-grid.component.ts';
import { LibraryHeaderComponent } from './library-header.component.ts';

/** All assets of a type, or those of them that are tagged with the record in the query. */
@Component({
  selector: 'app-digital-assets-all',
  imports: [LibraryHeaderComponent, MediaGridComponent],
  template: `
    <app-library-header [titles]="titles()" [type]="assetType()" [(search)]="search" />
    <app-media-grid [type]="assetType()" [related]="related()" [search]="search()" />
  `,
  styles: `
    @media (max-width: 767px) {
      app-media-grid {
        padding: 0 16px 72px;
      }
    }
  `,
})
export class DigitalAssetsAllComponent implements KeptPage {
  readonly #rest = inject(AuthService);
  readonly #query = toSignal(inject(ActivatedRoute).queryParams, { requireSync: true });
  private readonly grid = viewChild(MediaGridComponent);

  protected readonly search = signal('');
  protected readonly assetType = computed(() => ASSET_TYPES.find((type) => type === this.#query()['assettype']));
  protected readonly related = computed(() =>
    Object.fromEntries(TAG_KEYS.map((key) => [key, this.#query()[tagKinds[key].param] as string | undefined])),
  );
  /** Every listed asset carries the name of the record that the list is narrowed to. */
  readonly #tag = computed(() => {
    const [key, id] = relatedOne(this.related()) ?? [];
    return (
      key &&
      this.grid()
        ?.assets.rows()[0]
        ?.related_type?.[key]?.find((tag) => tag.id === Number(id))
    );
  });
  protected readonly titles = computed(() => [
    { key: 'COMMON_PAGE_TITLES.DIGITAL_ASSETS', showSubMenuDisplayName: true },
    { value: '-' },
    { key: `DIGITAL_ASSETS.ALL_${this.assetType() ?? 'IMAGE'}S` },
    ...(this.#tag() ? [{ value: '-' }, { value: tagName(this.#tag()!) }] : []),
  ]);

  entered(): void {
    void this.grid()?.refresh();
  }

  renew(): Promise<void> | undefined {
    const grid = this.grid();
    return grid && this.#rest.lastWrite(digitalAsset.path) > grid.assets.lastRead ? grid.refresh() : undefined;
  }
}
