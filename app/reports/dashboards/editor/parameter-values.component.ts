/*
 * Builds an inner form with one field per parameter of the chosen widget and writes what is typed
 * back into the outer field's list. Rows and form values are derived from #given, which ignores
 * lists that this component wrote itself. Typing therefore updates the outer value without
 * rebuilding the rows or reloading the form, while a list from elsewhere does both. Dates are
 * converted on the way in and again on the way out.
 */
import { Component, computed, effect, inject, untracked } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import {
  isoDay,
  pickedDay,
  valueOf,
  withParameterValue,
  type PlacedParameter,
} from '../../../../domain/reports/parameter-values.ts';
import { typeOf } from '../../../../domain/reports/parameters.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { BoundControl } from '../../../framework/forms/bound-control.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { FormFieldComponent } from '../../../framework/forms/form-field.component.ts';
import type { FormField } from '../../../framework/forms/form-field.ts';
import { FormStore } from '../../../framework/forms/form-store.ts';
import { controlValue, VALUE_CONTROLS, valueText, withChosen } from '../../parameters/value-fields.ts';
import { DashboardService } from '../dashboard-service.ts';

const textOf = (one: PlacedParameter) => String(valueOf(one) ?? '');
/**
 * Fields are named by position, so the first is "$0" and the second "$1". Parameters with equal
 * names cannot collide.
 */
const nameOf = (place: number) => `$${place}`;

/** The values that a placed widget gives its parameters. */
@Component({
  selector: 'app-parameter-values',
  imports: [FormFieldComponent, TranslatePipe],
  template: `
    <h3>{{ field().label() | translate }}</h3>
    @for (row of rows(); track row.field) {
      <div>
        <app-form-field [field]="row.field" [form]="form" />
        <p>{{ row.about }}</p>
      </div>
    }
  `,
  styles: `
    h3 {
      margin: 8px 0 12px;
      font-size: 1rem;
    }
    div {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(240px, 1fr));
      gap: 0 var(--gap);
    }
    p {
      margin: 0 0 16px;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
      white-space: pre-line;
    }
  `,
})
export class ParameterValuesComponent extends BoundControl {
  readonly #dashboards = inject(DashboardService);
  readonly #names = inject(LookupNames);
  readonly #texts = inject(TranslateService);
  readonly #parameters = computed(() => (this.field().value() || []) as PlacedParameter[]);
  /**
   * The list last handed to the outer field, remembered by reference for the comparison in #given.
   */
  #written?: readonly PlacedParameter[];
  /** Stays while values are typed, and changes when another widget is chosen. */
  readonly #given = computed(this.#parameters, { equal: (_before, now) => now === this.#written });

  protected readonly form = new FormStore({}, () => this.field().form().place());
  protected readonly rows = computed(() =>
    this.#given().map((one, place) => ({ field: this.#fieldOf(one, place), about: this.#about(one) })),
  );

  constructor() {
    super();
    effect(() => {
      const shown = (one: PlacedParameter) =>
        controlValue(typeOf(one), typeOf(one) === 'DATE' ? isoDay(textOf(one)) : textOf(one));
      // Two parameters give { $0: …, $1: … }, the same names that #fieldOf uses.
      const values = Object.fromEntries(this.#given().map((one, place) => [nameOf(place), shown(one)]));
      untracked(() => this.form.load(values));
    });
  }

  /**
   * The inner form is separate from the outer one, so its checks count only because they are
   * passed on here.
   */
  override isValid(): boolean {
    return this.form.check();
  }

  #about(one: PlacedParameter): string {
    const line = (label: string, text?: string) => text && `${this.#texts.instant(label)}: ${text}`;
    // Untracked, so that what is read from the form for the default does not become a dependency
    // of rows.
    const standard = untracked(() =>
      this.form.follow(() => valueText(one, one.default_value, one.default_value_to_display)),
    );
    // Missing parts drop out before joining, so no blank lines appear; the pre-line style shows
    // the line breaks.
    return [
      one.parameter_description,
      line('COMMON_FIELDS.TYPE', this.#names.lookupLanguageTranslations(one.parameter_type.lookup_id)),
      line('COMMON_FIELDS.DEFAULT_VALUE', standard),
    ]
      .filter(Boolean)
      .join('\n');
  }

  #fieldOf(one: PlacedParameter, place: number): FormField {
    const [name, type] = [nameOf(place), typeOf(one) ?? 'INPUT_TEXT'];
    const find = (search: string, { enterprise }: FormContext) =>
      this.#dashboards.reportParametersListData(
        enterprise.enterprise_id,
        one.param_data_source_table?.table_name,
        one.param_data_source_column,
        one.param_data_source_display_column,
        search,
      );
    const options = async (context: FormContext) =>
      withChosen(await find('', context), textOf(one), String(one.param_display_value ?? ''));
    // Spreading false adds nothing, so only a LIST gets the lookups. The keys below come later and
    // win over those of the control.
    return {
      ...VALUE_CONTROLS[type],
      ...(type === 'LIST' && { find, options }),
      name,
      label: one.parameter_display_name,
      required: one.param_mandatory,
      // A function, so building the rows does not depend on the lock.
      locked: () => this.field().locked(),
      changed: ({ values, chosen }) => {
        const typed = String(values[name] ?? '');
        // An emptied date stays '' and is not passed to pickedDay.
        const value = type === 'DATE' && typed ? pickedDay(typed) : typed;
        // Set before the change is announced, since #given compares against it. with() copies the
        // current list, so values typed in other rows are kept and the old array stays untouched.
        this.#written = this.#parameters().with(place, withParameterValue(one, value, chosen(name)?.NAME));
        this.field().change(this.#written);
        return undefined;
      },
    };
  }
}
