import { Component, inject, input, linkedSignal, resource } from '@angular/core';
import { couponPicture, type PublishedCoupon } from '../../../domain/commerce/coupons/coupon.ts';
import { API_END_POINT } from '../../core/environment.ts';
import { session } from '../../core/session/session.ts';
import { mediaUrl, MediaUrls, type MediaUrl } from '../../core/sync/media-urls.ts';

const PLACEHOLDER = 'assets/coupon.png';

/** A coupon's barcode or image; the device's copy where there is one. */
@Component({
  selector: 'app-coupon-picture',
  template: `<img [src]="address()" [alt]="alt()" (error)="address.set(placeholder)" />`,
  styles: `
    :host,
    img {
      display: block;
    }
    img {
      width: 100%;
      height: 100%;
      border-radius: 8px;
      /* Scanners need dark bars on white, whatever the theme. */
      background: #fff;
      object-fit: contain;
    }
  `,
})
export class CouponPictureComponent {
  readonly coupon = input.required<PublishedCoupon>();
  readonly alt = input('');
  readonly #urls = inject(MediaUrls);
  readonly #base = session.filesUrl || inject(API_END_POINT);
  readonly #copy = resource({
    params: () => couponPicture(this.coupon()),
    loader: ({ params }) => this.#urls.getOfflineMediaFiles(params.folder, params.name).catch(() => undefined),
  });

  protected readonly placeholder = PLACEHOLDER;
  protected readonly address = linkedSignal((): MediaUrl => {
    const picture = couponPicture(this.coupon());
    return picture ? (this.#copy.value() ?? mediaUrl(this.#base, picture.folder, picture.name)) : PLACEHOLDER;
  });
}
