import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { registrationKindsEnum } from '../../../domain/constants/vocabulary.ts';
import { needsCode } from '../../../domain/admin/users/user-type.ts';
import { aboutMail, BUILD_JSON } from '../../core/environment.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { session } from '../../core/session/session.ts';
import { RadioGroupComponent } from '../../framework/controls/radio-group.component.ts';
import type { Option, OptionId } from '../../framework/controls/option.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { DEMO_ENTERPRISES } from '../menus/home-navigation.ts';
import { FieldGridComponent } from '../public/field-grid.component.ts';
import type { EnterpriseTile } from '../public/demo-enterprises-service.ts';
import { PublicFrameComponent } from '../public/public-frame.component.ts';
import { SendingPage } from '../public/sending-page.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { type DetailedKind, hasDetails } from './details-fields.ts';
import { PERSON_CHECKS, personFields, registrationKinds } from './person-fields.ts';
import { RegistrationData } from './registration-data.ts';
import { type RegistrationDetails, RegistrationDetailsComponent } from './registration-details.component.ts';

/** A visitor makes an account. Athletes and coaches go on to a second step, all others are done after the first. */
@Component({
  selector: 'app-registration',
  imports: [
    FieldGridComponent,
    MatButtonModule,
    PublicFrameComponent,
    RadioGroupComponent,
    RegistrationDetailsComponent,
    RouterLink,
    ShortFormComponent,
    TranslatePipe,
  ],
  templateUrl: './registration.component.html',
  styles: `
    [hidden] {
      display: none;
    }
  `,
})
export class RegistrationComponent extends SendingPage {
  readonly #data = inject(RegistrationData);
  readonly #translate = inject(TranslateService);
  /** Who signs in without having chosen an enterprise comes here with 0. */
  protected readonly enterpriseId = Number(this.route.snapshot.params['enterpriseId'] ?? session.enterpriseId) || 0;

  /** The build is made for one enterprise. */
  protected readonly isForOne = !!inject(BUILD_JSON).enterprise_id;

  protected readonly form = new FormStore({ enterpriseId: this.enterpriseId });
  protected readonly fields = personFields;
  protected readonly hasDetails = hasDetails;
  /** The user type's name; pages show its translation. */
  protected readonly selectedUserType = signal<string>(registrationKindsEnum.ATHLETES);
  protected readonly kinds = signal<readonly Option[]>([]);
  /** Open to members, too, who have come to add an account. */
  protected readonly choice = DEMO_ENTERPRISES;
  protected readonly takesNoFans = computed(
    () => this.kinds().length > 0 && this.kinds().every(({ ID }) => hasDetails(String(ID))),
  );
  readonly #words = toSignal(this.#translate.stream(['COMMON_PAGE_TITLES.REGISTRATION']));
  protected readonly title = computed(() => {
    this.#words();
    const kind = this.kinds().find(({ ID }) => ID === this.selectedUserType())?.NAME;
    const name = kind && (this.#translate.instant(kind) as string);
    return this.#translate.instant(name ? 'REGISTRATION.OF_KIND' : 'COMMON_PAGE_TITLES.REGISTRATION', {
      name,
    }) as string;
  });
  protected readonly isRegistrationDetailsBlockEnabled = signal(false);
  /** The kind whose second step was opened last. It keeps what was entered while the first step is shown again. */
  protected readonly detailsOf = signal<readonly DetailedKind[]>([]);
  protected readonly errorUser = signal('');
  protected readonly message1 = signal('');
  protected readonly message2 = signal('');
  readonly #byInvitation = signal(false);
  protected readonly home = signal<EnterpriseTile | undefined>(undefined);
  /** Athletes and coaches join the enterprise of their code. */
  protected readonly place = computed(() =>
    hasDetails(this.selectedUserType()) ? undefined : this.home()?.enterprise_name,
  );

  constructor() {
    super();
    inject(UnsavedInput).watch(() => this.form.hasInput() && !this.message1() && !this.busy());
    void registrationKinds(this.#data, this.enterpriseId).then((kinds) => this.kinds.set(kinds));
    // Whether the code is needed is the server's to say, when this can't be read.
    this.#data
      .home(this.enterpriseId)
      .then(async (home) => {
        this.home.set(home);
        this.form.set('$dateFormat', home?.date_format);
        this.#byInvitation.set(await this.#data.isByInvitation(home));
      })
      .catch(() => undefined);
    // Athletes and coaches give their code in the second step.
    effect(() => {
      const user_type_name = this.selectedUserType();
      this.form.set(
        '$needsCode',
        !hasDetails(user_type_name) && (this.#byInvitation() || needsCode({ user_type_name })),
      );
    });
    effect(() => {
      const name = this.form.get('user_account');
      untracked(() => void this.changeUserName(typeof name === 'string' ? name : ''));
    });
  }

  protected choose(kind: OptionId): void {
    this.selectedUserType.set(String(kind));
    this.error.set('');
  }

  /** Rejects names on the enterprise's profanity list. */
  async changeUserName(name: string): Promise<void> {
    this.error.set('');
    this.errorUser.set('');
    if (!name) return;
    const words = await this.#data.lookups(this.enterpriseId, 'PROFANITY_FILTERS');
    const forbidden = words.some(({ NAME }) => NAME.toLowerCase() === name);
    if (forbidden && this.form.get('user_account') === name)
      this.errorUser.set(this.#translate.instant('REGISTRATION.FORBIDDEN_NAME', { name }) as string);
  }

  createUser(): void {
    if (!this.form.check(PERSON_CHECKS) || this.errorUser()) return;
    const kind = this.selectedUserType();
    if (!hasDetails(kind)) return void this.submit();
    this.error.set('');
    this.detailsOf.set([kind]);
    this.isRegistrationDetailsBlockEnabled.set(true);
  }

  async submit(details?: RegistrationDetails): Promise<void> {
    const { enterpriseId, $needsCode, $dateFormat, ...person } = this.form.values();
    await this.send('submit', async () => {
      const { enterprise_name } = await this.#data.register({ ...person, ...(details ?? (await this.#asOutsider())) });
      // A page of the enterprise that they came from may be closed to the people of another one.
      if (details?.enterprise && details.enterprise.enterprise_id !== this.enterpriseId)
        LocalStorageUtils.removeValue(storageKeysEnum.REQUEST_URL);
      this.message1.set(this.#translate.instant('REGISTRATION.THANKS', { enterprise_name }) as string);
      this.message2.set(aboutMail('REGISTRATION.CHOOSE_PASSWORD'));
    });
  }

  async #asOutsider(): Promise<object> {
    const types = (await this.#data.userTypes(this.enterpriseId))['ENTERPRISE_EXTERNAL_USER'] ?? [];
    return {
      registeredAs: types.find((type) => type.user_type_name === this.selectedUserType()),
      enterprise: { enterprise_id: this.enterpriseId },
    };
  }
}
