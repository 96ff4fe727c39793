/*
 * Turns the figures that a board left in local storage into a picture, shows it and hands it to
 * the phone's share sheet. The stored figures are read once, as the fields are initialised, and
 * without them the page offers just a link to the board. With them the constructor starts the
 * drawing, which fetches the images, keeps the finished blob for sharing and sets the address that
 * the template shows. The enterprise's widget markup loads separately, so neither waits for the
 * other and a failure in one leaves the other in place.
 */
import { Component, DestroyRef, ElementRef, inject, resource, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { SHARE_FIGURES_KEY, type ShareFigures } from '../../../domain/health/boards/share-figures.ts';
import { EnterpriseLook, topImageOf } from '../../core/configuration/enterprise-look.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { ShareSheet } from '../../core/platform/share-sheet.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { session } from '../../core/session/session.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { SyncService } from '../../core/sync/sync-service.ts';
import { MyProfileService } from '../../core/users/my-profile-service.ts';
import { PageActionsComponent } from '../../framework/header/page-actions.component.ts';
import type { PageActionItem } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { drawShareCard, type Tile } from './share-picture.ts';
import { ShareWidget } from './share-widget.ts';

/**
 * Used twice: as the address when the profile names no picture, and as the fallback when the named
 * picture can't be loaded.
 */
const DEFAULT_PICTURE = 'assets/images/profile-pic.png';
const BOARD = '/liveboards/lumora';
const FILE_NAME = 'sharecard.png';
const NO_FIGURE = '--';

/**
 * The address fields stay empty because these buttons act by name, through run().
 */
const action = (actionName: string, displayName: string, icon: string): PageActionItem => ({
  actionName,
  displayName,
  actionType: '',
  redirectURL: '',
  queryParams: '',
  iconClass: `fas fa-${icon}`,
});

/** A fan's figures of an event as a picture, to share from the phone. */
@Component({
  selector: 'app-share-card',
  imports: [PageActionsComponent, PageheaderComponent, RouterLink, SafeMarkupPipe, TranslatePipe],
  template: `
    <app-pageheader [pageTitle]="[{ key: 'SHARE_CARD.TITLE' }]">
      @if (shareInfo) {
        <app-page-actions besideTitle [actionsList]="actions.slice(0, 1)" (selectedAction)="run($event)" />
      }
    </app-pageheader>
    @if (!shareInfo) {
      <p class="empty">
        {{ 'SHARE_CARD.NO_FIGURES' | translate }} <a [routerLink]="board">{{ 'SHARE_CARD.TO_BOARD' | translate }}</a>
      </p>
    } @else {
      @if (imageUrl(); as url) {
        <img [src]="url" [alt]="description" width="1080" height="1350" />
      } @else if (failed()) {
        <p class="empty" role="alert">{{ 'SHARE_CARD.FAILED' | translate }}</p>
      } @else {
        <div class="waiting" aria-busy="true"></div>
      }
      @if (widget.hasValue() && widget.value()) {
        <section [innerHTML]="widget.value() | safeMarkup"></section>
      }
      <app-page-actions isFabDisplay [actionsList]="actions" (selectedAction)="run($event)" />
    }
  `,
  styleUrl: './share-card.component.scss',
})
export class ShareCardComponent {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #dates = inject(DatesService);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);
  readonly #look = inject(EnterpriseLook);
  readonly #navigation = inject(PageNavigation);
  readonly #notices = inject(UiUtilsService);
  readonly #people = inject(MyProfileService);
  readonly #sheet = inject(ShareSheet);
  readonly #sync = inject(SyncService);
  readonly #urls = inject(MediaUrls);
  readonly #widget = inject(ShareWidget);
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();

  protected readonly board = BOARD;
  /**
   * SHARE has to stay first: the header shows slice(0, 1) of this list, while the floating menu
   * shows both.
   */
  protected readonly actions = [
    action('SHARE', 'COMMON_BUTTONS.BUTTON_SHARE', 'share-nodes'),
    action('BACK', 'COMMON_BUTTONS.BUTTON_BACK', 'arrow-left'),
  ];
  /** What the board stored last. */
  protected readonly shareInfo = storedObject<ShareFigures>(SHARE_FIGURES_KEY);
  readonly #user = session.user;
  readonly #loginUsername = [this.#user?.f_name, this.#user?.l_name].filter(Boolean).join(' ');
  /**
   * This and the tiles below read shareInfo while the fields are initialised, so shareInfo must
   * stay declared above them.
   */
  readonly #date = this.shareInfo?.date ? this.#dates.dbTimezoneFormat(this.shareInfo.date) : '';
  readonly #counts: readonly Tile[] = [
    [this.#figure('CLAPS'), '#Claps'],
    [this.#figure('WHISTLES'), '#Whistles'],
    [this.#figure('WAVES'), '#Waves'],
  ];
  readonly #metrics: readonly Tile[] = [
    [this.#figure('HEART_RATE'), '#MyHeartRate'],
    [this.#figure('FANMETRIC'), '#MyFanMetric'],
  ];
  /**
   * The picture's text is lost to screen readers, so the same figures go into its alt text; the
   * tile ['12', '#Claps'] becomes "12 #Claps".
   */
  protected readonly description = [
    this.shareInfo?.event_name,
    this.#loginUsername,
    ...[...this.#counts, ...this.#metrics].map((tile) => tile.join(' ')),
    this.#date,
  ].join(', ');

  /**
   * While this is empty and failed is false, the template shows the waiting box.
   */
  protected readonly imageUrl = signal('');
  protected readonly failed = signal(false);
  /**
   * Undefined until the drawing has succeeded; socialShare() checks for that.
   */
  #picture?: Blob;

  /**
   * Without parameters to watch, the loader runs once by itself. It ends in an empty text when
   * there are no figures or the widget fails, and the template then leaves the section out.
   */
  protected readonly widget = resource({
    loader: async () => {
      const images = { profileImage: await this.#profileUrl(), enterpriseLog: this.#logoUrl() };
      const texts = { date: this.#date, userName: this.#loginUsername, ...images };
      try {
        return this.shareInfo ? await this.#widget.markup(this.#enterprise.enterprise_id, texts) : '';
      } catch (error) {
        this.#logger.setLoggerError('ShareCardComponent', 'getWidgetsData', error);
        return '';
      }
    },
  });

  constructor() {
    // Not awaited, as a constructor can't wait; #draw catches its own errors and reports them
    // through failed.
    if (this.shareInfo) void this.#draw(this.shareInfo);
    // The signal is read on destruction, not here, where it is still empty. An object URL holds
    // its blob in memory until it is revoked.
    inject(DestroyRef).onDestroy(() => URL.revokeObjectURL(this.imageUrl()));
  }

  protected run({ actionName }: PageActionItem): unknown {
    // Any action other than SHARE leaves the page.
    return actionName === 'SHARE' ? this.socialShare() : this.#navigation.returnOr(BOARD);
  }

  protected async socialShare(): Promise<void> {
    if (!this.#sheet.isThere)
      return this.#notices.displaytoastMessage('NEW_VARIABLES.SHARE_FEATURE_IS_AVAILABLE_ONLY_IN_MOBILE_APP');
    try {
      // Sharing before the drawing is done, or after it failed, ends in the same catch as a failed
      // write: logged and shown to the person.
      if (!this.#picture) throw new Error('There is no picture');
      // The sheet is given a file's path and not the blob, so the file must be written first.
      // Directory and name are joined without a separator.
      await this.#sync.writeFile(this.#picture, FILE_NAME);
      await this.#sheet.shareFile(this.#sync.fileDirectory + FILE_NAME);
    } catch (error) {
      this.#logger.setLoggerError('ShareCardComponent', 'socialShare', error);
      this.#refusals.show(error);
    }
  }

  async #draw({ event_name = '', team_image_path, team_image_name }: ShareFigures): Promise<void> {
    try {
      // Both images load at once. #image answers undefined instead of rejecting, so one that can't
      // be loaded doesn't stop the card.
      const [shareLogo, profileImage] = await Promise.all([
        team_image_name ? this.#image(this.#urls.imageManipulation(team_image_path ?? '', team_image_name)) : undefined,
        this.#profileUrl().then((url) => this.#image(url)),
      ]);
      // The default picture is fetched only when the profile's own gave no image. The colour is
      // read from the host's computed style, because a canvas can't resolve a CSS variable itself.
      this.#picture = await drawShareCard({
        eventName: event_name,
        loginUsername: this.#loginUsername,
        date: this.#date,
        counts: this.#counts,
        metrics: this.#metrics,
        shareLogo,
        profileImage: profileImage ?? (await this.#image(DEFAULT_PICTURE)),
        colour: getComputedStyle(this.#host).getPropertyValue('--accent-color'),
      });
      // Set last, since this makes the template swap the waiting box for the picture.
      this.imageUrl.set(URL.createObjectURL(this.#picture));
    } catch (error) {
      this.#logger.setLoggerError('ShareCardComponent', 'storeShareImageInLocal', error);
      this.failed.set(true);
    }
  }

  #figure(kind: keyof ShareFigures['values']): string {
    // A count of 0 is kept and shown as "0"; only a missing figure becomes "--".
    return String(this.shareInfo?.values[kind] ?? NO_FIGURE);
  }

  /**
   * Falls through to the default picture both when part of the address is missing and when the
   * profile can't be read, so #draw and the widget's loader get an address either way.
   */
  async #profileUrl(): Promise<string> {
    try {
      const { user_image_path, user_image_name } = await this.#people.getBrief(session.me);
      if (user_image_path && user_image_name) return this.#urls.imageManipulation(user_image_path, user_image_name);
    } catch (error) {
      this.#logger.setLoggerError('ShareCardComponent', 'getUserDetails', error);
    }
    return DEFAULT_PICTURE;
  }
  #logoUrl(): string {
    // Without a top image the empty result is passed on as it is, and no address is built from it.
    const logo = topImageOf(this.#look.storedSettings() ?? {});
    return logo && this.#urls.imageManipulation(logo);
  }

  /** Fetched as data, since a canvas with a picture of another origin can't be saved. */
  async #image(url: string): Promise<HTMLImageElement | undefined> {
    let address = '';
    try {
      // Relative addresses such as the default picture's are resolved against the page's base
      // first, so they are fetched as full ones.
      address = URL.createObjectURL(await this.#sync.httpSyncDataApiCall(new URL(url, document.baseURI).href, 'image'));
      const image = Object.assign(new Image(), { src: address });
      // Waits until the image can be drawn at once; data that is no readable image rejects here
      // and gives undefined.
      await image.decode();
      return image;
    } catch {
      return undefined;
    } finally {
      // Runs after success and failure alike. The decoded image no longer needs the address, and
      // revoking the empty text of a failed fetch does nothing.
      URL.revokeObjectURL(address);
    }
  }
}
