/*
 * Shows one person's notification settings as a matrix of modules by flags, and lets it be edited
 * in place. The `settings` resource reads the record and loads its matrix into `form`. `layout` is
 * computed from `editMode` and from the form's values, so one form store serves both the locked
 * card and the editable form. `show` switches between the two and refills the form from the
 * record. `createRecord` saves, and its `renew` step rereads the record and joins it with what was
 * typed before `#isConsistent` looks at the result.
 */
import { Component, computed, inject, resource, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isStaff } from '../../domain/admin/users/administrators.ts';
import {
  consistent,
  matrixOf,
  matrixWith,
  notificationSettings,
  type ModuleMatrix,
  type NotificationSettings,
  type NotifiedModule,
} from '../../domain/notifications/notification-settings.ts';
import { isUnchanged } from '../../domain/records/rules.ts';
import { LoggerService } from '../core/logger.ts';
import { InterruptedInput } from '../core/navigation/interrupted-input.ts';
import { RecordLookups } from '../core/records/record-lookups.ts';
import { Collections } from '../core/rest/collections.ts';
import { RightsService } from '../core/rights/rights-service.ts';
import { session } from '../core/session/session.ts';
import { ButtonComponent } from '../framework/controls/button.component.ts';
import { flagMatrix } from '../framework/controls/flag-matrix.ts';
import { FormLayoutComponent } from '../framework/forms/form-layout.component.ts';
import { FormStore } from '../framework/forms/form-store.ts';
import { FormComponent } from '../framework/forms/form.component.ts';
import type { Layout } from '../framework/forms/layout.ts';
import { inputKey } from '../framework/forms/typed-input.ts';
import { PageheaderComponent } from '../framework/header/page-header.component.ts';

/**
 * The order here is the order of the rows on screen. The first part of a pair is both the index
 * into the matrix and the start of the flag's path, the second is the text key of the row's label.
 */
const ROWS: readonly (readonly [NotifiedModule, string])[] = [
  ['events', 'COMMON_PAGE_TITLES.EVENTS'],
  ['groups', 'COMMON_PAGE_TITLES.GROUPS'],
  ['polls', 'COMMON_PAGE_TITLES.POLLS'],
  ['surveys', 'COMMON_PAGE_TITLES.SURVEYS'],
  ['tournamentevents', 'COMMON_PAGE_TITLES.TOURNAMENT_EVENTS'],
  ['projects', 'COMMON_PAGE_TITLES.PROJECTS'],
];

/**
 * Form values have the matrix under `module_names`, just as the record's `notifications_json` has.
 * Wrapping them this way lets `matrixOf` read typed values and stored records alike.
 */
const matrixIn = (values: Readonly<Record<string, unknown>>) => matrixOf({ notifications_json: values });

/** What the person is notified of, and what administrators have made mandatory for everybody. */
@Component({
  selector: 'app-notification-settings',
  imports: [ButtonComponent, FormComponent, FormLayoutComponent, PageheaderComponent, TranslatePipe],
  template: `
    <app-pageheader pageName="NOTIFICATION_SETTINGS" [pageTitle]="titles" />
    @if (settings.error()) {
      <div class="notice" role="alert">
        <p>{{ 'RECORDS.FAILED' | translate }}</p>
        <app-button label="LISTS.TRY_AGAIN" (buttonOnClick)="settings.reload()" />
      </div>
    } @else if (!settings.hasValue()) {
      <div class="card skeleton" aria-busy="true"></div>
    } @else if (editMode()) {
      <app-form inPlace [form]="form" [layout]="layout()" (submitted)="createRecord()" (cancelled)="show(false)">
        <p class="hint">{{ hint | translate }}</p>
      </app-form>
    } @else {
      <section class="card">
        <app-form-layout [form]="form" [layout]="layout()" />
        <p class="hint">{{ hint | translate }}</p>
        @if (mayEdit) {
          <div class="actions">
            <app-button label="COMMON_BUTTONS.BUTTON_EDIT" icon="pen" (buttonOnClick)="show(true)" />
          </div>
        }
      </section>
    }
  `,
  styleUrl: '../framework/views/record-page.scss',
  styles: `
    .hint {
      margin-block: 12px;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
  `,
})
export class NotificationSettingsComponent {
  readonly #collection = inject(Collections).of(notificationSettings);
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();
  readonly #logger = inject(LoggerService);
  readonly #interrupted = inject(InterruptedInput);
  /**
   * Takes both a staff role and the right to publish notifications. It unlocks the column of
   * mandatory flags and picks the hint, and must be declared before `hint`, which reads it while
   * the fields are initialised.
   */
  readonly #mandatoryEnable = isStaff(session.role) && inject(RightsService).can('NOTIFICATIONS', 'PUBLISH');

  protected readonly titles = [{ key: 'NOTIFICATION_SETTINGS.PAGE' }];
  protected readonly hint = `NOTIFICATION_SETTINGS.${this.#mandatoryEnable ? 'HINT_ADMINS' : 'HINT'}`;
  protected readonly mayEdit = inject(RightsService).can('NOTIFICATION_SETTINGS', 'EDIT');
  protected readonly editMode = signal(false);
  protected readonly form: FormStore = new FormStore({});
  protected readonly settings = resource({
    loader: async () => {
      try {
        const record = await this.#read();
        // The form is filled before the loader returns, so it already has its values when
        // `hasValue()` turns true and the template first renders it.
        this.form.load({ module_names: matrixOf(record) });
        // Goes straight to the form when interrupted input is found under this layout's key. The
        // signal is set directly, because `show` would refill the form from `settings.value()`,
        // which does not have this record until the loader returns.
        if (this.mayEdit && this.#interrupted.find(inputKey(this.layout()))) this.editMode.set(true);
        return record;
      } catch (error) {
        // Thrown on after logging, so that the resource enters its error state and the template
        // offers another try.
        this.#logger.setLoggerError('NotificationSettingsComponent', 'getAll', error);
        throw error;
      }
    },
  });
  /**
   * Computed anew when `editMode` changes, which locks or unlocks the whole matrix. The rows are a
   * function of the current values, so the locks of single flags follow what is being typed.
   */
  protected readonly layout = computed((): Layout => [
    {
      name: 'module_names',
      ...flagMatrix('NOTIFICATION_SETTINGS.ABOUT', ({ values }) => [{ rows: this.#rows(matrixIn(values)) }]),
      wide: true,
      locked: !this.editMode(),
      // After a change, each module's flags go through `consistent`, and the whole matrix is given
      // back rather than the one flag that was touched.
      changed: ({ values }) => ({ module_names: matrixWith((module) => consistent(matrixIn(values)[module])) }),
    },
  ]);

  /**
   * Serves both directions: editing starts from the stored matrix, and cancelling puts it back
   * over whatever was typed.
   */
  protected show(editMode: boolean): void {
    this.form.load({ module_names: matrixOf(this.settings.value()) });
    this.editMode.set(editMode);
  }

  async #read(): Promise<NotificationSettings> {
    const query = [
      ['enterprise.enterprise_id', this.#enterprise.enterprise_id],
      ['user_profile_id', session.me],
      ['skip', 1],
      ['limit', 1],
    ] as const;
    // The query is limited to one row for this person and enterprise, and the assertion relies on
    // that row being there.
    return (await this.#collection.list(query, true)).rows[0]!;
  }

  protected createRecord(): Promise<boolean> {
    return this.form.submit({
      send: ({ values }) => {
        // The form is rendered only once `settings` has a value, hence the assertion. `updatedAt`
        // belongs to the record that the edit is based on and goes along with the update.
        const { _id, updatedAt } = this.settings.value()!;
        const notifications_json = { module_names: matrixIn(values) };
        return this.#collection.update(_id, { notifications_json }, undefined, updatedAt);
      },
      // On another device, for example.
      renew: async () => {
        // Set first, because the next line takes its matrix from `settings`, and a repeated `send`
        // takes `_id` and `updatedAt` from there too.
        this.settings.set(await this.#read());
        // The joined values are checked only after the form's own renewal has succeeded.
        return (await this.form.renew({ module_names: matrixOf(this.settings.value()) })) && this.#isConsistent();
      },
      toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT',
      log: ['NotificationSettingsComponent', 'createRecord'],
      // Does not use `show(false)`, which would put the matrix from before the save back into the
      // form. The reload fills it with the saved one.
      exit: () => {
        this.editMode.set(false);
        this.settings.reload();
      },
    });
  }

  /** An e-mail may have been chosen here for what was switched off there. */
  #isConsistent(): boolean {
    // Compares the joined matrix with its consistent version. If they differ, the form takes the
    // consistent one, asks the person to look again and answers false.
    const joined = matrixIn(this.form.values());
    const module_names = matrixWith((module) => consistent(joined[module]));
    if (isUnchanged(joined, module_names)) return true;
    this.form.patch({ module_names });
    this.form.error.set('FORMS.LOOK_AGAIN');
    return false;
  }

  #rows(matrix: ModuleMatrix) {
    // The locks depend on each other: a mandatory module cannot be switched off, and e-mail needs
    // an enabled module. With `polls` neither enabled nor mandatory, `polls.enable` is open and
    // `polls.email` is locked.
    return ROWS.map(([module, label]) => ({
      label,
      flags: [
        { label: 'COMMON_FIELDS.ENABLED', path: `${module}.enable`, locked: matrix[module].mandatory },
        { label: 'COMMON_FIELDS.MANDATORY', path: `${module}.mandatory`, locked: !this.#mandatoryEnable },
        { label: 'COMMON_FIELDS.EMAIL', path: `${module}.email`, locked: !matrix[module].enable },
      ],
    }));
  }
}
