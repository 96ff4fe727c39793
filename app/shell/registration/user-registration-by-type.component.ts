import {
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  type TemplateRef,
  untracked,
  viewChild,
} from '@angular/core';
import { MatDialog, MatDialogModule, type MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { SendingPage } from '../public/sending-page.ts';
import { hasDetails } from './details-fields.ts';
import { RegistrationData } from './registration-data.ts';
import { type RegistrationDetails, RegistrationDetailsComponent } from './registration-details.component.ts';

/** Lets a member ask for one more user type. It opens over the page each time a type is handed in. */
@Component({
  selector: 'app-user-registrationbytype',
  imports: [MatDialogModule, RegistrationDetailsComponent, TranslatePipe],
  template: `
    <ng-template #popup>
      <h2 mat-dialog-title>{{ 'REGISTRATION.OF_KIND' | translate: { name: selectedUserType()?.NAME } }}</h2>
      <mat-dialog-content>
        @if (kind(); as kind) {
          <app-registration-details
            member
            [selectedUserType]="kind"
            [setErrorMessage]="error()"
            [disableSubmitBtn]="busy()"
            (registrationDetailsEmitter)="apply($event)"
            (registrationBackEmitter)="close()"
          />
        }
      </mat-dialog-content>
    </ng-template>
  `,
  // Room for the first field's floating label.
  styles: `
    mat-dialog-content {
      padding-top: 8px !important;
    }
  `,
})
export class UserRegistrationByTypeComponent extends SendingPage {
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
  #opened?: MatDialogRef<unknown>;

  constructor() {
    super();
    effect(() => {
      if (this.selectedUserType() && this.kind()) untracked(() => this.#open());
    });
  }

  async apply({ registeredAs, referral_code, sports, height, weight }: RegistrationDetails): Promise<void> {
    const { user_type_id } = registeredAs;
    await this.send('apply', async () => {
      await this.#data.applyForType({ user_type_id, referral_code, sports, height, weight });
      this.#notices.displaytoastMessage('REGISTRATION.ASKED');
      this.registrationResponse.emit({ user_type_id });
      this.close();
    });
  }

  protected close(): void {
    this.#opened?.close();
  }

  #open(): void {
    this.error.set('');
    this.#opened = this.#dialogs.open(this.popup(), { width: '560px', maxWidth: '96vw' });
  }
}
