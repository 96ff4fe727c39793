import { Component, inject, input, resource } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { trackViewNamesEnum } from '../../../domain/constants/track-views.ts';
import { Analytics } from '../../core/analytics.ts';
import { WholeDatesPipe } from '../../core/dates/whole-dates.pipe.ts';
import { LoggerService } from '../../core/logger.ts';
import { ApiError } from '../../core/rest/api-error.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { CouponMobileService } from './coupon-mobile-service.ts';
import { CouponPictureComponent } from './coupon-picture.component.ts';
import { validityOf } from './validity.ts';

/** One coupon, as it is shown at the till. */
@Component({
  selector: 'app-coupons-mobile-view',
  imports: [CouponPictureComponent, PageheaderComponent, RecordUnreadComponent, TranslatePipe, WholeDatesPipe],
  template: `
    <app-pageheader isNamedBelow pageName="COUPONS" [pageTitle]="titles" [back]="back" />
    @if (coupon.error()) {
      <app-record-unread [failure]="coupon.error()" list="/couponsui/couponsui/list" (retried)="coupon.reload()" />
    } @else if (coupon.value(); as coupon) {
      <article class="card">
        <h2>{{ coupon.coupon_name }}</h2>
        <p class="description">{{ coupon.description }}</p>
        <p class="quiet" [innerHTML]="'COUPONS.VALID' | translate: validityOf(coupon) | wholeDates"></p>
        <p>{{ 'COUPONS.CODE' | translate }} <strong>{{ coupon.coupon_code }}</strong></p>
        @if (coupon.is_display_html !== undefined) {
          <app-coupon-picture [coupon]="coupon" [alt]="coupon.coupon_code" />
        }
      </article>
    }
  `,
  styleUrls: ['../../framework/views/record-page.scss', '../../framework/views/detail-cards.scss'],
  styles: `
    :host {
      max-width: 560px;
    }
    strong {
      font-size: 1.25rem;
      letter-spacing: 0.05em;
      user-select: all;
    }
  `,
})
export class CouponsMobileViewComponent {
  readonly id = input.required<string>();
  readonly #service = inject(CouponMobileService);
  readonly #analytics = inject(Analytics);
  readonly #logger = inject(LoggerService);
  readonly #router = inject(Router);

  protected readonly titles = [
    { key: 'COMMON_PAGE_TITLES.SAVINGS' },
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_VIEW' },
  ];
  protected readonly validityOf = validityOf;
  protected readonly back = () => void this.#router.navigateByUrl('/couponsui/couponsui/list');
  protected readonly coupon = resource({ params: this.id, loader: ({ params }) => this.#getCouponsViewData(params) });

  async #getCouponsViewData(id: string) {
    try {
      const found = (await this.#service.getCouponsMobileList()).find(({ _id }) => _id === Number.parseInt(id, 10));
      if (!found) throw new ApiError({ status: 404 });
      this.#analytics.trackView(`${trackViewNamesEnum.COUPON_VIEW}-${found.coupon_name}`);
      return found;
    } catch (error) {
      this.#logger.setLoggerError('CouponsMobileViewComponent', 'getCouponsViewData', error);
      throw error;
    }
  }
}
