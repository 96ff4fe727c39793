import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { environment } from '../../core/environment.ts';
import { siteAddresses, StoreFrameComponent } from './store-frame.component.ts';

@Component({
  selector: 'app-vendordashboard',
  imports: [StoreFrameComponent, TranslatePipe],
  template: `
    <h1 class="visually-hidden">{{ name | translate }}</h1>
    <app-store-frame [address]="address" [name]="name" />
  `,
  styles: `
    app-store-frame {
      height: calc(100dvh - 129px);
    }
  `,
})
export class VendordashboardComponent {
  protected readonly name = 'ESTORE.VENDOR_DASHBOARD';
  protected readonly address = siteAddresses()(environment.estore.vendorDashboardUrl);
}
