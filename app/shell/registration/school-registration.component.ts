import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { apkTypesEnum, enterpriseCategoriesEnum } from '../../../domain/constants/vocabulary.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { EnterpriseRegistration } from '../../../domain/admin/tenants/enterprise-registration.ts';
import { BUILD_JSON } from '../../core/environment.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { session } from '../../core/session/session.ts';
import { CheckboxComponent } from '../../framework/controls/checkbox.component.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FieldGridComponent } from '../public/field-grid.component.ts';
import { ShortFormComponent } from '../public/short-form.component.ts';
import { RegistrationData } from './registration-data.ts';
import { neededFor, type Section, SECTIONS } from './school-sections.ts';

export interface SchoolRegistration {
  readonly registration: Partial<EnterpriseRegistration>;
  readonly image?: File;
}

const LAST = SECTIONS.length - 1;
const NO_CONTACT = { fname: '', lname: '', phone: '', phone_extn: '', email: '', phone_country_code: null };

/** A school, a club or another organisation tells about itself in four steps. A step opens once all before it are in order. */
@Component({
  selector: 'app-school-registration',
  imports: [CheckboxComponent, FieldGridComponent, ShortFormComponent, TranslatePipe],
  templateUrl: './school-registration.component.html',
  styleUrl: './school-registration.component.scss',
})
export class SchoolRegistrationComponent {
  readonly #data = inject(RegistrationData);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  readonly #enterpriseId = Number(inject(BUILD_JSON).enterprise_id || session.selectedEnterpriseId);

  readonly disableSubmitBtn = input(false);
  readonly setErrorMessage = input('');
  readonly registrationDetailsEmitter = output<SchoolRegistration>();

  protected readonly sections = SECTIONS;
  protected readonly form = new FormStore({ enterpriseId: this.#enterpriseId });
  protected readonly activeTab = signal(0);
  protected readonly isLast = computed(() => this.activeTab() === LAST);
  protected readonly checkboxOptions = [
    { value: '112', displayname: 'COMMON_FIELDS.PRIMARY_CONTACT', key: 'checkbox1' },
  ];

  constructor() {
    inject(UnsavedInput).watch(() => this.form.hasInput() && !this.disableSubmitBtn());
  }

  selectTab(step: number): void {
    if (neededFor(step).every((section) => this.#isValid(section))) this.activeTab.set(step);
  }
  goToNextSection(): void {
    if (this.#isValid(SECTIONS[this.activeTab()]!)) this.#turnTo(Math.min(this.activeTab() + 1, LAST));
  }
  goToPreviousSection(): void {
    this.#turnTo(this.activeTab() - 1);
  }

  /** The person who registers can be the one to contact, too. */
  autoFillContactDetails(same: boolean): void {
    const { relationship: _, ...registrant } = (this.form.get('registrant') ?? {}) as Record<string, unknown>;
    this.form.set('contact_details', same ? registrant : NO_CONTACT);
  }

  async submit(): Promise<void> {
    if (!SECTIONS.every((section) => this.#isValid(section))) return;
    const { enterpriseId, picture, ...record } = this.form.values();
    const [categories, packages] = await Promise.all([
      this.#named('ENTERPRISE_CATEGORIES', enterpriseCategoriesEnum.ENTERPRISE),
      this.#named('APK_TYPES', apkTypesEnum.ENTERPRISE_SPECIFIC),
    ]);
    this.registrationDetailsEmitter.emit({
      registration: { ...record, enterprise_category: categories[0], apk_types: packages },
      image: picture instanceof File ? picture : undefined,
    });
  }

  /** The buttons stay below the fields, so the focus goes on from the top of the step. */
  #turnTo(step: number): void {
    this.selectTab(step);
    const focusStep = () => this.#host.querySelector<HTMLElement>('section:not([hidden])')?.focus();
    afterNextRender(focusStep, { injector: this.#injector });
  }
  #isValid({ fields }: Section): boolean {
    return this.form.checkOnly(fields.map(({ name }) => name));
  }
  async #named(type: string, name: string): Promise<LookupRef[]> {
    const options = await this.#data.lookups(this.#enterpriseId, type);
    return options
      .filter((option) => option.lookup_name === name)
      .map(({ lookup_id, lookup_name }) => ({ lookup_id, lookup_name }));
  }
}
