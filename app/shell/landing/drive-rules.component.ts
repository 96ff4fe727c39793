import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import dayjs from 'dayjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { STANDARD_HOME } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';

/** Reminds visitors of the rules on the road, once a day. */
@Component({
  selector: 'app-drive-rules',
  imports: [PublicFrameComponent, ShortFormComponent, TranslatePipe],
  template: `
    <app-public-frame title="LANDING.RULES">
      <app-short-form submit="COMMON_BUTTONS.BUTTON_CONTINUE" (submitted)="goOn()">
        <ul>
          @for (rule of ['LANDING.RULE_PHONE', 'LANDING.RULE_SIGNS', 'LANDING.RULE_STOP']; track rule) {
            <li>{{ rule | translate }}</li>
          }
        </ul>
      </app-short-form>
    </app-public-frame>
  `,
  styles: `
    ul {
      margin: 0;
      padding-inline-start: 20px;
    }
    li + li {
      margin-top: 8px;
    }
  `,
})
export class DriveRulesComponent {
  readonly #router = inject(Router);

  protected goOn(): void {
    LocalStorageUtils.storeValue(
      storageKeysEnum.DRIVER_RULES_TIMEOUT,
      dayjs().add(1, 'day').format('YYYY-MM-DD HH:mm:ss'),
    );
    void this.#router.navigateByUrl(session.landingPage ?? STANDARD_HOME);
  }
}
