import { Component, inject, resource } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { WholeDatesPipe } from '../../core/dates/whole-dates.pipe.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { CouponMobileService } from './coupon-mobile-service.ts';
import { CouponPictureComponent } from './coupon-picture.component.ts';
import { validityOf } from './validity.ts';

/** The offers that have not ended, the first to end on top. */
@Component({
  selector: 'app-coupons-mobile-list',
  imports: [
    CouponPictureComponent,
    ListNoticeComponent,
    PageheaderComponent,
    RouterLink,
    TranslatePipe,
    WholeDatesPipe,
  ],
  template: `
    <app-pageheader pageName="SAVINGS" [pageTitle]="[{ key: 'COMMON_PAGE_TITLES.SAVINGS' }]" />
    @if (coupons.isLoading()) {
      <div class="card skeleton" aria-busy="true"></div>
    } @else if (coupons.value()?.length) {
      <ul class="card">
        @for (coupon of coupons.value(); track coupon._id) {
          <li>
            <a [routerLink]="['/couponsui/couponsui', coupon._id, 'view']">
              <app-coupon-picture [coupon]="coupon" />
              <strong>{{ coupon.coupon_name }}</strong>
              <small [innerHTML]="'COUPONS.VALID_LINE' | translate: validityOf(coupon) | wholeDates"></small>
            </a>
          </li>
        }
      </ul>
    } @else {
      <app-list-notice
        [reason]="coupons.value() ? 'empty' : 'failed'"
        emptyText="COUPONS.NO_COUPONS_VALIDATION_MESSAGES"
        [emptyLogo]="true"
        (retried)="coupons.reload()"
      />
    }
  `,
  styleUrl: '../../framework/views/record-page.scss',
  styles: `
    :host {
      max-width: 760px;
    }
    ul.card {
      gap: 0;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li + li {
      border-top: 1px solid var(--line-color);
    }
    a {
      display: grid;
      grid-template-columns: 80px minmax(0, 1fr);
      gap: 2px 12px;
      padding: 12px 16px;
      color: inherit;
      text-decoration: none;
      overflow-wrap: anywhere;
    }
    app-coupon-picture {
      grid-row: span 2;
      height: 52px;
    }
    strong {
      align-self: end;
      font-weight: 600;
    }
    small {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
  `,
})
export class CouponsMobileListComponent {
  readonly #service = inject(CouponMobileService);
  readonly #logger = inject(LoggerService);

  protected readonly validityOf = validityOf;
  protected readonly coupons = resource({
    loader: () =>
      this.#service.getCouponsMobileList().then(
        // The file is written when a coupon changes, not when one ends.
        (all) => all.filter(({ end_datetime }) => Date.parse(end_datetime) > Date.now()),
        (error: unknown) =>
          void this.#logger.setLoggerError('CouponsMobileListComponent', 'getCouponsMobileList', error),
      ),
  });
}
