/*
 * Shows one spotlight screen at a time and moves between screens by their buttons. The name picked
 * on the camera page arrives through local storage; start() loads all screens of the enterprise,
 * finds the one for that name and passes its key to show(). From then on each button either leaves
 * for another address or calls show() with the next key. The picture is loaded apart from the
 * text, so a slow or failing picture does not hold up the screen.
 */
import { afterRenderEffect, Component, computed, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { DomSanitizer } from '@angular/platform-browser';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { trackViewNamesEnum } from '../../../domain/constants/track-views.ts';
import { ANOTHER_SPOTLIGHT } from '../../../domain/facilities/spotlights/spotlight-configuration.ts';
import type {
  ScreenButton,
  SpotlightScreen,
  SpotlightScreens,
} from '../../../domain/facilities/spotlights/spotlight-screens.ts';
import { Analytics } from '../../core/analytics.ts';
import { stored } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { MediaUrls, type MediaUrl } from '../../core/sync/media-urls.ts';
import { SyncService } from '../../core/sync/sync-service.ts';
import { FaceDetectionDetailService } from './face-detection-detail-service.ts';
import { linkify } from './linkify.ts';

const SOURCE = 'FaceDetectionDetailsComponent';
const CAMERA = '/facilityspotlight/facilityspotlight/list';

/** Walks through the spotlight screens of the animal or facility that was picked. The page is never kept. */
@Component({
  selector: 'app-face-detection-details',
  imports: [MatButtonModule, TranslatePipe],
  templateUrl: './face-detection-details.component.html',
  styleUrl: './face-detection-details.component.scss',
})
export class FaceDetectionDetailsComponent {
  readonly #service = inject(FaceDetectionDetailService);
  readonly #analytics = inject(Analytics);
  readonly #logger = inject(LoggerService);
  readonly #media = inject(MediaUrls);
  readonly #navigation = inject(PageNavigation);
  readonly #router = inject(Router);
  readonly #sanitizer = inject(DomSanitizer);
  readonly #sync = inject(SyncService);
  readonly #enterpriseId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;
  /**
   * Read once, when the page is created, so the name must be stored before navigating here.
   */
  readonly #picked = stored(storageKeysEnum.ANIMAL_CLICKED) ?? '';
  private readonly heading = viewChild<ElementRef<HTMLElement>>('heading');

  #animalDetails: SpotlightScreens = {};
  protected readonly reading = signal<'busy' | 'failed' | 'done'>('busy');
  protected readonly screen = signal<SpotlightScreen | undefined>(undefined);
  protected readonly screenImage = signal<MediaUrl>(undefined);
  protected readonly description = computed(() =>
    this.#sanitizer.bypassSecurityTrustHtml(linkify(this.screen()?.description ?? '')),
  );
  /**
   * For a button that leads to another spotlight, html_content is only a marker, so the name is
   * taken from block_name. A button without a position counts as not left.
   */
  protected readonly blockContent = computed(() =>
    (this.screen()?.block_content ?? []).map((button) => ({
      button,
      nextScreenName: button.html_content === ANOTHER_SPOTLIGHT ? button.block_name : button.html_content,
      isLeft: button.position?.lookup_name === 'LEFT',
    })),
  );

  constructor() {
    void this.start();
    // Each screen replaces the button that had the focus.
    afterRenderEffect(() => this.screen() && this.heading()?.nativeElement.focus());
  }

  /**
   * Sets "busy" again at the beginning, so it can be called once more after a failure.
   */
  protected async start(): Promise<void> {
    this.reading.set('busy');
    try {
      this.#animalDetails = await this.#service.getAnimalDetails(this.#enterpriseId);
      // Screens are keyed by something other than the facility name, so the entries are searched
      // by name, ignoring case: "LION" finds "Lion". With no match, no screen is shown and reading
      // still ends as "done".
      const first = Object.entries(this.#animalDetails).find(
        ([, { facility }]) => facility.facility_name.toLowerCase() === this.#picked.toLowerCase(),
      );
      if (first) this.show(first[0]);
      this.reading.set('done');
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, 'getAnimalDetails', error);
      this.reading.set('failed');
    }
  }

  /**
   * The marker for another spotlight wins, then a navigation path, and only then the key of a
   * further screen. With none of them, show('') logs an error and the current screen stays.
   */
  protected getQuizScreens({ html_content, link_to_screen }: ScreenButton): void {
    const path = html_content === ANOTHER_SPOTLIGHT ? CAMERA : link_to_screen.navigation_path;
    if (path) void this.#router.navigateByUrl(path);
    else this.show(link_to_screen.navigation_screen ?? '');
  }

  protected show(key: string): void {
    const screen = this.#animalDetails[key];
    // Leaves before any signal is set, so an unknown key does not blank the page.
    if (!screen) return this.#logger.setLoggerError(SOURCE, 'getQuizScreens', new Error(`No screen "${key}"`));
    this.screen.set(screen);
    // Not awaited, so the text appears at once; the catch keeps a picture's failure from becoming
    // an unhandled rejection.
    this.#getMediaFiles(screen).catch((error: unknown) => this.#logger.setLoggerError(SOURCE, 'getMediaFiles', error));
    this.#analytics.trackView(`${trackViewNamesEnum.ANIMAL_SPOTLIGHT}-${this.#picked}-${screen.title}`);
  }

  protected back(): void {
    void this.#navigation.returnOr(CAMERA);
  }

  async #getMediaFiles(screen: SpotlightScreen): Promise<void> {
    const { image_path = '', image_name } = screen;
    // Shows the image's usual address first and swaps in the synced file later if there is one.
    // Without an image name this clears the previous screen's picture.
    this.screenImage.set(image_name && this.#media.imageManipulation(image_path, image_name));
    if (!image_name || !(await this.#sync.checkMobileAssetsFileExist(image_path, image_name))) return;
    const synced = await this.#media.getOfflineMediaFiles(image_path, image_name);
    // The person may have moved on while the file was read. Comparing the screen objects keeps a
    // late picture off the wrong screen.
    if (synced && screen === this.screen()) this.screenImage.set(synced);
  }
}
