import { booleanAttribute, Component, inject, input } from '@angular/core';
import { MatProgressBarModule } from '@angular/material/progress-bar';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { stored } from '../../core/local-storage.ts';
import { MissingPageCode } from '../../core/navigation/missing-page-code.ts';

const PRODUCT_LOGO = '/assets/img/logo.svg';

/** The layout of the pages before sign-in: a card on the enterprise's picture. */
@Component({
  selector: 'app-public-frame',
  imports: [MatProgressBarModule, RouterLink, TranslatePipe],
  templateUrl: './public-frame.component.html',
  styleUrl: './public-frame.component.scss',
  // A title that the template gives as plain text would also be the browser's tooltip, as a bare key.
  host: { '[attr.title]': 'null', '[style.--picture]': 'picture', '[class.wide]': 'wide()' },
})
export class PublicFrameComponent {
  readonly title = input('');
  /** A sentence below the title. */
  readonly lead = input('');
  readonly wide = input(false, { transform: booleanAttribute });
  readonly busy = input(false);
  /** What the title is about isn't there yet. */
  readonly waits = input(false);
  /** For those who have an account already. */
  readonly loginLink = input(false, { transform: booleanAttribute });
  /** The page belongs to no enterprise, so its sign-in link names none, and schools can apply from here. */
  readonly anyEnterprise = input(false, { transform: booleanAttribute });
  /** The way back from the sign-in doesn't lead to this page. */
  readonly passing = input(false);

  protected readonly picture = `url("${inject(EnterpriseLook).getBackGroundImage()}")`;
  protected readonly logo = stored(storageKeysEnum.ENTERPRISE_LOGIN_LOGO) ?? PRODUCT_LOGO;

  constructor() {
    inject(MissingPageCode);
  }
}
