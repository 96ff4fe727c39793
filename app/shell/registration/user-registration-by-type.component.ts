import { Component, computed, effect, inject, input, output, signal, type TemplateRef, untracked, viewChild } from '@angular/core';
import { MatDialog, MatDialogModule, type MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { BasePageComponent } from '../../core/base-page.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { hasDetails } from './details-fields.ts';
import { RegistrationData } from './registration-data.ts';
import { type RegistrationDetails, RegistrationDetailsComponent } from './registration-details.component.ts';

/** Lets a member ask for one more user type. It opens over the page each time a type is handed in. */
@Component({
  selector: 'app-user-registrationbytype',
  imports: [MatDialogModule, RegistrationDetailsComponent, TranslatePipe],
  template: `
    <ng-template #popup>
      <h2 mat-dialog-title>{{ selectedUserType()?.NAME }} {{ 'COMMON_PAGE_TITLES.REGISTRATION' | translate }}</h2>
      <mat-dialog-content>
        @if (kind(); as kind) {
          <app-registration-details
            member
            [selectedUserType]="kind"
            [setErrorMessage]="errorMessage()"
            (registrationDetailsEmitter)="apply($event)"
            (registrationBackEmitter)="close()"
          />
        }
      </mat-dialog-content>
    </ng-template>
  `,
  // The first field's label stands on its frame.
  styles: `mat-dialog-content { padding-top: 8px !important; }`,
})
export class UserRegistrationByTypeComponent extends BasePageComponent {
  readonly #data = inject(RegistrationData);
  readonly #notices = inject(UiUtilsService);
  readonly #dialogs = inject(MatDialog);
  readonly selectedUserType = input<{ readonly NAME: string; readonly user_type_name: string }>();
  /** The type that was asked for. */
  readonly registrationResponse = output<{ user_type_id: number }>();

  protected readonly popup = viewChild.required<TemplateRef<unknown>>('popup');
  protected readonly kind = computed(() => {
    const name = this.selectedUserType()?.user_type_name ?? '';
    return hasDetails(name) ? name : undefined;
  });
  protected readonly errorMessage = signal('');
  #opened?: MatDialogRef<unknown>;

  constructor() {
    super();
    effect(() => {
      if (this.selectedUserType() && this.kind()) untracked(() => this.#open());
    });
  }

  async apply({ registeredAs, referral_code, sports }: RegistrationDetails): Promise<void> {
    const { user_type_id } = registeredAs;
    this.errorMessage.set('');
    try {
      await this.#data.applyForType({ user_type_id, referral_code, sports });
      this.#notices.displaytoastMessage('REGISTRATION.ASKED');
      this.registrationResponse.emit({ user_type_id });
      this.close();
    } catch (failure) {
      this.commonErrorCodes(parseApiError(failure));
      this.errorMessage.set(this.error());
    }
  }

  protected close(): void {
    this.#opened?.close();
  }

  #open(): void {
    this.errorMessage.set('');
    this.#opened = this.#dialogs.open(this.popup(), { width: '560px', maxWidth: '96vw' });
  }
}
