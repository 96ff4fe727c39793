import { Component, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { EnterprisesService } from '../../core/tenants/enterprises-service.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { SendingPage } from '../public/sending-page.ts';
import { type SchoolRegistration, SchoolRegistrationComponent } from './school-registration.component.ts';

/** An organisation applies to join as an enterprise of its own. */
@Component({
  selector: 'app-enterprise-register',
  imports: [MatButtonModule, PublicFrameComponent, RouterLink, SchoolRegistrationComponent, TranslatePipe],
  template: `
    @if (message1() && message2()) {
      <app-public-frame [title]="message1()" [lead]="message2()">
        <a matButton="filled" routerLink="/"
          ><i class="fas fa-house" aria-hidden="true"></i> {{ 'COMMON_PAGE_TITLES.HOME' | translate }}</a
        >
      </app-public-frame>
    } @else {
      <app-public-frame wide title="REGISTRATION.SCHOOL" [busy]="busy()">
        <app-school-registration
          [disableSubmitBtn]="busy()"
          [setErrorMessage]="error()"
          (registrationDetailsEmitter)="submit($event)"
        />
      </app-public-frame>
    }
  `,
})
export class EnterpriseRegisterComponent extends SendingPage {
  readonly #enterprisesService = inject(EnterprisesService);
  readonly #texts = inject(TranslateService);
  readonly #notices = inject(UiUtilsService);
  protected readonly message1 = signal('');
  protected readonly message2 = signal('');

  async submit({ registration, image }: SchoolRegistration): Promise<void> {
    await this.send('submit', async () => {
      await this.#enterprisesService.createSelfRegisterEnterprise(registration, image);
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_CREATE');
      this.message1.set('REGISTRATION.SCHOOL_THANKS');
      const enterprise = registration.enterprise_type?.lookup_name;
      this.message2.set(this.#texts.instant('REGISTRATION.SCHOOL_ASKED', { enterprise }) as string);
    });
  }
}
