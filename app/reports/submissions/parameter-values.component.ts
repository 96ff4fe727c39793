/*
 * Shows a submission's parameters as rows and writes each edit back into the bound field. The
 * controls live in a form store of this component, under names made from a parameter's position:
 * `$0`, `$1` and so on. Loaded values reach that store through an effect, and edits leave it
 * through `changed`, which puts a new array into the field. The rows derive from the list as
 * loaded and not as edited, so the two directions do not set each other off.
 */
import { Component, computed, effect, inject, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { typeOf } from '../../../domain/reports/parameters.ts';
import type { SubmittedParameter } from '../../../domain/reports/report-submission.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import type { FieldMessage } from '../../framework/controls/field-control.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';
import { FormFieldComponent } from '../../framework/forms/form-field.component.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { ParameterSources } from '../parameters/parameter-sources.ts';
import { controlValue, storedValue, VALUE_CONTROLS, valueText, withChosen } from '../parameters/value-fields.ts';

/**
 * Captions for the `facts` of a row, paired by index in the template. Both arrays must keep the
 * same order and length.
 */
const FACTS = ['COMMON_FIELDS.DESCRIPTION', 'COMMON_FIELDS.TYPE', 'COMMON_FIELDS.DEFAULT_VALUE', 'REPORTS.VALUE_LIMIT'];

/** A submission's parameters: a row each, with the control of its type, or with its value where it is only read. */
@Component({
  selector: 'app-parameter-values',
  imports: [FormFieldComponent, TranslatePipe],
  styleUrl: './parameter-values.component.scss',
  template: `
    <div class="row head" aria-hidden="true">
      <span>{{ 'REPORTS.PARAMETER_NAME' | translate }}</span>
      <span>{{ 'REPORTS.PARAMETER_VALUE' | translate }}</span>
      @for (fact of facts; track fact) {
        <span>{{ fact | translate }}</span>
      }
    </div>
    @for (row of rows(); track row.name) {
      <div class="row" role="group" [attr.aria-label]="row.label">
        <span class="name" [class.labelled]="!field().locked()">{{ field().locked() ? row.label : row.name }}</span>
        @if (field().locked() || !row.control) {
          <strong>{{ row.value || '–' }}</strong>
        } @else {
          <app-form-field [field]="row.control" [form]="form" />
        }
        @for (text of row.facts; track $index) {
          <span class="fact" [class.none]="!text">
            <span class="caption">{{ facts[$index]! | translate }}: </span>{{ text }}
          </span>
        }
      </div>
    }
  `,
})
export class ParameterValuesComponent extends BoundControl {
  readonly #sources = inject(ParameterSources);
  readonly #lookups = inject(LookupNames);
  /** As they were loaded: typing must not make the controls anew. */
  readonly #loaded = computed(() => {
    // Called only for the dependency, as its result is dropped: a new load takes the list again,
    // while the untracked read below keeps edits of the field's value from doing so.
    this.field().form().loads();
    return untracked(() => this.#parameters());
  });

  protected readonly facts = FACTS;
  protected readonly form = new FormStore();
  /**
   * The outer `untracked` keeps signals that are read while a row is built from rebuilding the
   * whole list. `follow` gets a function and not a finished row, so the translated type and the
   * texts are read inside it.
   */
  protected readonly rows = computed(() =>
    this.#loaded().map((one, place) =>
      untracked(() =>
        this.form.follow(() => ({
          name: one.parameter_name,
          label: one.parameter_display_name,
          control: this.#control(one, place),
          value: valueText(one, one.param_value, one.parameter_display_value),
          facts: [
            one.description,
            this.#lookups.lookupLanguageTranslations(one.parameter_type.lookup_id),
            valueText(one, one.default_value, one.default_value_to_display),
            one.value_restrict,
          ],
        })),
      ),
    ),
  );

  constructor() {
    super();
    effect(() => {
      // The keys must be the names that `#control` gives: the third parameter is `$2` in both
      // places. A parameter without a control gets an entry here too, which keeps the numbering
      // equal to the positions in the list.
      const values = this.#loaded().map((one, place) => [`$${place}`, controlValue(typeOf(one), one.param_value)]);
      // Untracked, so that signals read during `load` do not become reasons to run the effect
      // again.
      untracked(() => this.form.load(Object.fromEntries(values)));
    });
  }

  override isValid(): boolean {
    // A locked field shows plain values and no controls, so there is nothing to check and it
    // passes at once.
    if (this.field().locked() || this.form.check()) return true;
    // The result is false whichever way this goes. The form-wide message about blanks is added
    // only when a mandatory parameter is without a value, so a value that is filled in but refused
    // does not get a misleading message.
    if (this.#parameters().some((one) => one.is_mandatory && !one.param_value))
      this.field().form().error.set('COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_VALUE');
    return false;
  }

  /** The server names a parameter by its place. */
  override showMessage(message: FieldMessage, at: string): boolean {
    // An empty place points to no single row, so the message is left to the caller by answering
    // false.
    if (!at) return false;
    this.form.refuse({ ...message, field: `$${at}` });
    return true;
  }

  /**
   * Reads the live list, edits included, unlike `#loaded`. A field without a value counts as an
   * empty list.
   */
  #parameters(): readonly SubmittedParameter[] {
    return (this.field().value() ?? []) as SubmittedParameter[];
  }

  /**
   * Builds the control for the parameter at `place`. Without a known type, or with a type that has
   * no entry in `VALUE_CONTROLS`, it returns undefined, and the template shows the value as text
   * instead.
   */
  #control(parameter: SubmittedParameter, place: number): FormField | undefined {
    const [type, name] = [typeOf(parameter), `$${place}`];
    const control = type && VALUE_CONTROLS[type];
    if (!control) return undefined;
    const source = {
      tablename: parameter.param_data_source_table?.table_name,
      column: parameter.param_data_source_column,
      displaycolumn: parameter.param_data_source_display_col,
      where: parameter.param_data_source_conditions,
    };
    // The enterprise is worked out at each search and not when the control is built, so a search
    // uses the one that holds at that moment.
    const find = (search: string) => this.#sources.values(source, this.#enterpriseId(), search);
    // The opening list is a search for the empty text, combined by `withChosen` with the value and
    // display text that the parameter had when it was loaded.
    const options = async () => withChosen(await find(''), parameter.param_value, parameter.parameter_display_value);
    return {
      ...control,
      ...(type === 'LIST' && { find, options }),
      name,
      label: parameter.parameter_display_name,
      required: parameter.is_mandatory,
      // Runs on an edit of this control and carries it from the inner store to the bound field. It
      // returns undefined because no other control of the inner store has to change with it.
      changed: ({ values, chosen }) => {
        const value = storedValue(type, values[name]);
        const entered = { param_value: value, parameter_value: value, parameter_display_value: chosen(name)?.NAME };
        // `with` makes a new array, so the old one is not altered. It starts from the live list,
        // which keeps earlier edits of other rows: an edit at place 1 of three replaces the second
        // entry and leaves the first and third as they stand. Spreading the loaded `parameter` is
        // enough for this row, since the three entered properties are the ones that an edit
        // changes.
        this.field().change(this.#parameters().with(place, { ...parameter, ...entered }));
        return undefined;
      },
    };
  }

  #enterpriseId(): number {
    const { record, enterprise } = this.field().form().place();
    // The record's own enterprise goes before that of the place, so a choice list is read for the
    // enterprise that the record belongs to. A form without a record, or a record without an
    // enterprise, uses the place's.
    return ((record?.['enterprise'] as typeof enterprise | undefined) ?? enterprise).enterprise_id;
  }
}
