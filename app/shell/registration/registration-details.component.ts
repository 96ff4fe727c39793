import { booleanAttribute, Component, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { session } from '../../core/session/session.ts';
import { RegistrationLookups } from '../../core/users/registration-lookups.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FieldGridComponent } from '../public/field-grid.component.ts';
import { PolicyDialogComponent } from '../public/policy-dialog.component.ts';
import type { PolicyKind } from '../public/policy.component.ts';
import { SendingPage } from '../public/sending-page.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { type DetailedKind, detailsFields } from './details-fields.ts';
import { RegistrationData, type SportOption, type UserTypeOption } from './registration-data.ts';

/** What the step adds to a registration. */
export interface RegistrationDetails {
  registeredAs: UserTypeOption;
  referral_code: string;
  sports: readonly SportOption[];
  height?: number;
  weight?: number;
  /** Where visitors register: the enterprise of the code. Members stay in their own. */
  enterprise?: EnterpriseRef;
  [detail: string]: unknown;
}

/** Athletes and coaches give their school's referral code first. What else is asked depends on who they are. */
@Component({
  selector: 'app-registration-details',
  imports: [FieldGridComponent, InputComponent, MatButtonModule, ShortFormComponent, TranslatePipe],
  templateUrl: './registration-details.component.html',
  styles: `
    .code {
      display: flex;
      align-items: center;
      gap: 12px;
    }
    app-input {
      flex: 1;
    }
    .code button {
      min-height: 44px;
    }
    .fa-circle-check {
      color: var(--success-color);
      font-size: 1.5rem;
    }
    .consent {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    .consent button {
      padding: 0;
      border: 0;
      background: none;
      color: var(--accent-text-color);
      text-decoration: underline;
      cursor: pointer;
    }
  `,
})
export class RegistrationDetailsComponent extends SendingPage {
  readonly #lookups = inject(RegistrationLookups);
  readonly #data = inject(RegistrationData);
  readonly #dialogs = inject(Dialogs);

  readonly selectedUserType = input.required<DetailedKind>();
  /** The person has an account already and asks for one more type. */
  readonly member = input(false, { transform: booleanAttribute });
  /** The host's error message. */
  readonly setErrorMessage = input('');
  /** The enterprise whose page it is, and its type; those of the signed-in person when not given. */
  readonly enterpriseId = input(session.enterpriseId || 0);
  readonly enterpriseType = input<string>();
  readonly disableSubmitBtn = input(false);
  readonly registrationDetailsEmitter = output<RegistrationDetails>();
  readonly registrationBackEmitter = output();

  protected readonly referralCodeInput = viewChild.required<InputComponent>('referralCodeInput');
  protected readonly valdatedEnterpriseObj = signal<
    (Omit<EnterpriseRef, 'enterprise_id'> & { _id: number }) | undefined
  >(undefined);
  protected readonly isValidReferralCode = computed(() => this.valdatedEnterpriseObj() !== undefined);
  protected readonly form = new FormStore();
  protected readonly fields = computed(
    () => detailsFields[this.selectedUserType()][this.member() ? 'member' : 'visitor'],
  );
  #registeredAs?: UserTypeOption;

  constructor() {
    super();
    inject(UnsavedInput).watch(() => this.form.hasInput() && !this.disableSubmitBtn());
  }

  async validateReferralCode(): Promise<void> {
    if (!this.referralCodeInput().isValid()) return;
    await this.send('validateReferralCode', async () => {
      const here = this.enterpriseId();
      // An enterprise may offer what the platform doesn't offer to all.
      const offers = await Promise.all([0, here].map((id) => this.#data.userTypes(id)));
      this.#registeredAs = offers
        .flatMap((types) => types['ENTERPRISE_END_USER'] ?? [])
        .find((type) => type.user_type_name === this.selectedUserType());
      const found = await this.#lookups.validateUserSelfRegistrationReferralCode({
        user_type_id: this.#registeredAs?.user_type_id ?? 0,
        referral_code: this.referralCodeInput().value,
        // Visitors join the enterprise of their code, wherever the device was used before.
        enterpriseId: this.member() ? here : undefined,
      });
      if (found._id !== this.form.get('enterpriseId')) this.form.load({ enterpriseId: found._id });
      this.valdatedEnterpriseObj.set(found);
    });
  }

  submit(): void {
    const enterprise = this.valdatedEnterpriseObj();
    if (!enterprise || !this.form.check()) return;
    this.error.set('');
    const { enterpriseId, sports, ...details } = this.form.values();
    const { _id, enterprise_name, short_name } = enterprise;
    this.registrationDetailsEmitter.emit({
      ...details,
      registeredAs: this.#registeredAs!,
      referral_code: this.referralCodeInput().value,
      sports: (sports as SportOption[] | undefined) ?? [],
      ...(!this.member() && { enterprise: { enterprise_id: _id, enterprise_name, short_name } }),
    });
  }

  protected changeReferralCode(): void {
    this.error.set('');
  }
  /** The code can be changed then. The details stay for as long as it leads to the same enterprise. */
  protected back(): void {
    this.valdatedEnterpriseObj.set(undefined);
    this.registrationBackEmitter.emit();
  }
  protected show(policy: PolicyKind): void {
    void this.#dialogs.open(PolicyDialogComponent, { data: policy, width: '520px' });
  }
}
