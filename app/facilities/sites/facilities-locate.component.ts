/*
 * Lists the starting points of the current building, narrows them by a typed name and hands the
 * chosen one to the locator. The building code, the language and the destination are read once,
 * when the component is made; the points come from the building's published file through a
 * resource. With a stored destination a click asks for the way there, otherwise it only locates
 * the chosen place. Failures in loading appear as a notice with a retry, failures in locating
 * through `Refusals`.
 */
import { Component, computed, inject, resource, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import { nameIn, startingPointsOf, type FacilityFeature } from '../../../domain/facilities/sites/floors-data.ts';
import { iconClassOf } from '../../../domain/facilities/sites/ui-icon.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { stored, storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { session } from '../../core/session/session.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { plain } from '../../framework/controls/option.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { FoundCountComponent } from '../../framework/table/found-count.component.ts';
import { FacilitiesService } from './facilities-service.ts';
import { Locator } from './locator.ts';

/** The places of the current building from which someone can be guided to a facility. */
@Component({
  selector: 'app-facilities-locate',
  imports: [FoundCountComponent, InputComponent, ListNoticeComponent, PageheaderComponent, TranslatePipe],
  template: `
    <app-pageheader [pageTitle]="titles" />
    <div class="points">
      @if (destination; as to) {
        <p>{{ 'FACILITIES.WAY_TO' | translate: { name: nameOf(to) } }}</p>
      }
      <app-input label="COMMON_BUTTONS.BUTTON_SEARCH" (valueChange)="assetName.set($event.value ?? '')" />
      <app-found-count [count]="assetName() && startingPointData.hasValue() ? rows().length : undefined" />
      @if (startingPointData.error()) {
        <app-list-notice reason="failed" (retried)="startingPointData.reload()" />
      } @else if (startingPointData.isLoading()) {
        <p role="status">{{ 'FACILITIES.LOADING' | translate }}</p>
      } @else if (rows().length) {
        <ul>
          @for (point of rows(); track point._id) {
            <li [id]="'fleetnameid' + $index" [class]="$even ? 'odd' : 'even'">
              <button type="button" (click)="locateReserve(point)">
                <i
                  aria-hidden="true"
                  [class]="'attractions-list-img ' + iconClassOf(point.properties.iconName)"
                  [style.background]="point.properties.FacilityTypeBackgroundColor"
                ></i>
                <span>
                  {{ nameOf(point) }}
                  <small>{{ point.properties.levelDisplay }}</small>
                </span>
              </button>
            </li>
          }
        </ul>
      } @else {
        <p>{{ 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' | translate }}</p>
      }
    </div>
  `,
  styles: `
    .points {
      display: grid;
      gap: 12px;
      max-width: 640px;
    }
    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li + li {
      border-top: 1px solid var(--line-color);
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      padding: 8px 4px;
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
      cursor: pointer;
    }
    button:hover {
      background: var(--quiet-color);
    }
    i {
      display: grid;
      flex: none;
      place-items: center;
      width: 40px;
      height: 40px;
      border-radius: 50%;
      color: white;
    }
    small {
      display: block;
      color: var(--muted-text-color);
    }
  `,
})
export class FacilitiesLocateComponent {
  readonly #facilities = inject(FacilitiesService);
  readonly #locator = inject(Locator);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);
  readonly #language = inject(PublishedFiles).language();
  /**
   * Read once and kept, so the points shown and the building passed to the locator belong together
   * even if the stored code changes meanwhile.
   */
  readonly #building = stored(keys.BUILDING_CODE);

  protected readonly titles = [{ key: 'FACILITIES.STARTING_POINT' }];
  protected readonly iconClassOf = iconClassOf;
  /** The place whose page asked for the way; the map forgets its own copy, so "back" would find none. */
  protected readonly destination = storedObject<FacilityFeature>(keys.FLEET_DETAILS);
  protected readonly assetName = signal('');
  /**
   * The loader depends on no signal, so it runs once at the start and again only through
   * `reload()`, which the failure notice calls.
   */
  protected readonly startingPointData = resource({ loader: () => this.#getAllRecords() });
  /**
   * Follows both the search text and the loaded points. The template calls it only when the
   * resource has a value, or after ruling out failure and loading, so an empty result there really
   * means that nothing was found.
   */
  protected readonly rows = computed(() => {
    // The search text and the names both pass through `plain`, so they are compared in the same
    // form. Outer spaces are dropped first: " lift " looks for "lift". An empty text is contained
    // in every name and keeps the whole list.
    const wanted = plain(this.assetName().trim());
    return (this.startingPointData.value() ?? []).filter((point) => plain(this.nameOf(point)).includes(wanted));
  });

  protected nameOf(point: FacilityFeature): string {
    return nameIn(point, this.#language);
  }

  /**
   * Rows exist only when a building was stored, since `#getAllRecords` gives an empty list without
   * one; that is what the `!` on the building relies on.
   */
  protected async locateReserve(start: FacilityFeature): Promise<void> {
    try {
      // The `await` must stay inside the `try`: a promise returned without it would reject past
      // the `catch`, and the user would see nothing.
      await (this.destination
        ? this.#locator.guide(start, this.destination, this.#building!)
        : this.#locator.locate(start.facilityId));
    } catch (error) {
      this.#logger.setLoggerError('FacilitiesLocateComponent', 'locateReserve', error);
      this.#refusals.show(error);
    }
  }

  /**
   * Without a building there is nothing to ask for, so the empty list leads to the message for no
   * results and not to a failure.
   */
  async #getAllRecords(): Promise<FacilityFeature[]> {
    if (!this.#building) return [];
    try {
      const file = await this.#facilities.getBuldingCodeJson(session.selectedEnterpriseId, this.#building);
      // The stored `TO_LOCATE_FLEET_NAME` is read at each load, unlike the building, so a retry
      // uses its present value.
      return startingPointsOf(file, stored(keys.TO_LOCATE_FLEET_NAME));
    } catch (error) {
      this.#logger.setLoggerError('FacilitiesLocateComponent', 'getAllRecords', error);
      // Thrown again after logging, because the resource learns of the failure only from a
      // rejected loader; swallowing it would show an empty list in place of the notice with its
      // retry.
      throw error;
    }
  }
}
