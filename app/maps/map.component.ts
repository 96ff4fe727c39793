/*
 * Prepares storage for the map page, shows that page in a frame and passes on its requests.
 * `MapInputs.write` has to finish before the frame exists, because the page reads storage while it
 * loads; `state` keeps that order, from "preparing" through "ready" to "shown", with "failed"
 * offering a retry. Leaving the component clears what was stored for this visit.
 */
import { Component, inject, signal, viewChild, type ElementRef, type OnDestroy } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { ActivatedRoute, Router, type ActivatedRouteSnapshot, type Navigation } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { LoggerService } from '../core/logger.ts';
import { ListNoticeComponent } from '../framework/table/list-notice.component.ts';
import { MapInputs, type Opening } from './map-inputs.ts';
import { MapPosition } from './map-position.ts';
import { MapRequests } from './map-requests.ts';
import { RecordRequests } from './record-requests.ts';

/**
 * A reload has no previous navigation, so `takesStored` is true for it; the same holds when
 * `navigation` is null. A usual move from another page gives false, unless its `info` is "trip".
 */
const openingOf = ({ data, queryParamMap }: ActivatedRouteSnapshot, navigation: Navigation | null): Opening => ({
  locatesOne: data['locatesOne'] === true,
  takesStored: navigation?.extras.info === 'trip' || !navigation?.previousNavigation,
  isReturn: navigation?.trigger === 'popstate',
  facilityType: queryParamMap.get('type') ?? undefined,
});

/** Shows the map page in a frame. The two talk through storage and window events. */
@Component({
  selector: 'app-map',
  imports: [ListNoticeComponent, MatProgressBarModule, TranslatePipe],
  providers: [MapPosition, MapRequests, RecordRequests],
  host: {
    class: 'fills-page',
    '(window:custom-event)': 'requests.dispatchEvent()',
    '(window:map-shown)': "state.set('shown')",
    '(window:message)': 'heard($event)',
  },
  template: `
    <h1>{{ 'MAP_SCREEN.TITLE' | translate }}</h1>
    @if (state() === 'failed') {
      <app-list-notice reason="failed" (retried)="open()" />
    } @else if (state() !== 'shown') {
      <mat-progress-bar mode="indeterminate" [attr.aria-label]="'MAP_SCREEN.TITLE' | translate" />
    }
    @if (state() === 'ready' || state() === 'shown') {
      <iframe
        #frame
        id="iframeheight"
        width="100%"
        allow="fullscreen"
        [src]="iFrameURL"
        [title]="'MAP_SCREEN.TITLE' | translate"
      ></iframe>
    }
  `,
  styles: `
    h1 {
      position: absolute;
      clip-path: inset(50%);
    }
    mat-progress-bar {
      position: absolute;
    }
    iframe {
      display: block;
      height: 100%;
      border: 0;
      /* Until the page has the theme, it is see-through only in the same scheme: white in the dark otherwise. */
      color-scheme: light;
    }
  `,
})
export class MapComponent implements OnDestroy {
  readonly #inputs = inject(MapInputs);
  readonly #logger = inject(LoggerService);
  /**
   * Has to be read during construction, as the router drops the current navigation once it has
   * ended. A retry through `open` uses the same value.
   */
  readonly #opening = openingOf(inject(ActivatedRoute).snapshot, inject(Router).currentNavigation());
  /**
   * Handed to `write` as a function, because it may change while `write` is waiting; a plain
   * boolean would keep its first value.
   */
  #isLeft = false;

  protected readonly requests = inject(MapRequests);
  protected readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');
  protected readonly state = signal<'preparing' | 'ready' | 'shown' | 'failed'>('preparing');
  /**
   * Angular refuses a plain string as a frame's `src`. The path is a constant, and no outside
   * value may be built into it. Kept in a field because a new object on each check would count as
   * a change and load the frame again.
   */
  protected readonly iFrameURL = inject(DomSanitizer).bypassSecurityTrustResourceUrl('assets/map/tavrinmap/index.html');

  constructor() {
    inject(MapPosition).supply();
    void this.open();
  }

  protected async open(): Promise<void> {
    // On a retry this takes the notice away and brings the progress bar back.
    this.state.set('preparing');
    try {
      await this.#inputs.write(this.#opening, () => this.#isLeft);
      this.state.set('ready');
    } catch (error) {
      this.#logger.setLoggerError('MapComponent', 'getAssetsListLocal', error);
      this.state.set('failed');
    }
  }

  protected heard({ source, origin, data }: MessageEvent): void {
    // Other windows and frames can post messages too, so only this frame's own window, on the
    // app's origin, is heard. The first check keeps a null `source` from matching a frame whose
    // window is null.
    if (source && source === this.frame()?.nativeElement.contentWindow && origin === location.origin)
      this.requests.posted(data);
  }

  ngOnDestroy(): void {
    // Set before clearing: a `write` still waiting then stops at its check, instead of putting
    // back the map address that `clear` removes.
    this.#isLeft = true;
    try {
      this.#inputs.clear();
    } catch (error) {
      // An error from storage is logged here so that it does not interrupt the teardown.
      this.#logger.setLoggerError('MapComponent', 'ionViewWillLeave', error);
    }
  }
}
