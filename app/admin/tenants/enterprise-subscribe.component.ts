/*
 * Runs a dialog on the enterprise passed in as dialog data. The mode and title are worked out
 * once, when the component is built. The form loads its role and type options through the two
 * getters, and the loaded types are kept in a signal that also decides whether a referral code is
 * asked for. Subscribing goes through the form store and then swaps the form for an info text.
 * Unsubscribing patches the user profile directly and leads to the login page.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { needsCode } from '../../../domain/admin/users/user-type.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { LoggerService } from '../../core/logger.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Collections } from '../../core/rest/collections.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import type { Option } from '../../framework/controls/option.ts';
import { FormFieldComponent } from '../../framework/forms/form-field.component.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { type EnterpriseSubscription, subscriptionMode } from './subscription-mode.ts';

type TypeOption = Option & { readonly user_type_name: string };

/** The only role that people can assign to themselves. */
const ROLE = 'ENTERPRISE_EXTERNAL_USER';

/** Subscribes a person to another enterprise as an external user, or unsubscribes them. */
@Component({
  selector: 'app-enterprise-subscribe',
  imports: [FormFieldComponent, MatButtonModule, MatDialogModule, TranslatePipe],
  templateUrl: './enterprise-subscribe.component.html',
  styles: `
    .summary {
      display: grid;
      gap: 16px;
      padding-top: 8px;
    }
    .summary p {
      margin: 0;
    }
    .note {
      color: var(--muted-text-color);
    }
    .fault {
      color: var(--danger-color);
    }
  `,
})
export class EnterpriseSubscribeComponent {
  readonly modalData = inject<EnterpriseSubscription>(MAT_DIALOG_DATA);
  readonly #dialog = inject(MatDialogRef);
  readonly #collections = inject(Collections);
  readonly #configuration = inject(ConfigurationService);
  readonly #files = inject(PublishedFiles);
  readonly #session = inject(SessionService);
  readonly #notices = inject(UiUtilsService);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);

  readonly #status = this.modalData.userProfileStatus?.lookup_name;
  /**
   * A subscription counts only while the profile is ACTIVE: isSubscribed with the status INACTIVE
   * still gives COMMON_BUTTONS.BUTTON_SUBSCRIBE, and a missing status does too.
   */
  protected readonly title = `COMMON_BUTTONS.BUTTON_${this.modalData.isSubscribed && this.#status === 'ACTIVE' ? 'UNSUBSCRIBE' : 'SUBSCRIBE'}`;
  /**
   * Read once, so the comparison in unSubscribe uses the enterprise that was selected when the
   * dialog opened.
   */
  readonly #selectedId = session.selectedEnterpriseId;
  protected readonly mode = subscriptionMode(this.modalData, this.#selectedId);
  protected readonly notice = this.modalData.is_predefined ? 'ENTERPRISES.IS_PREDEFINED' : 'ENTERPRISES.IS_SELECTED';

  protected readonly form = new FormStore();
  /**
   * The options and conditions are arrow functions because they use #types, which is initialised
   * further down; reading it directly here would throw.
   */
  protected readonly fields: readonly FormField[] = [
    {
      name: 'role',
      label: 'COMMON_FIELDS.ROLE',
      control: 'select',
      required: true,
      pick: 0,
      options: () => this.getUserRoles(),
      clears: ['type'],
    },
    {
      name: 'type',
      label: 'COMMON_PAGE_TITLES.USER_TYPE',
      control: 'select',
      required: true,
      pick: 0,
      options: () => this.getUsertypelist(),
      dependsOn: ['role'],
      store: 'id',
    },
    {
      name: 'code',
      label: 'NEW_VARIABLES.REFERRAL_CODE',
      control: 'text',
      required: true,
      max: 120,
      // The form value holds just the ID of the type, so the full option is looked up in #types
      // before needsCode can judge it. Until the types have loaded, the list is empty and the code
      // stays hidden.
      when: ({ values }) => this.#types().some((type) => type.ID === values['type'] && needsCode(type)),
    },
  ];
  /**
   * Filled by getUsertypelist and read by the condition of the code field. As a signal it lets
   * that condition follow a later load.
   */
  readonly #types = signal<readonly TypeOption[]>([]);
  /** The person sees the new enterprise after the next sign-in. */
  protected readonly enableInfotext = signal(false);
  /**
   * The mode is a plain value, so this changes only when enableInfotext does.
   */
  protected readonly showsForm = computed(() => this.mode === 'subscribe' && !this.enableInfotext());

  /**
   * A failed lookup is logged and gives an empty list, so the error doesn't reach the form.
   */
  async getUserRoles(): Promise<Option[]> {
    try {
      return (await this.#configuration.lookupOptions('USER_ROLES')).filter(({ lookup_name }) => lookup_name === ROLE);
    } catch (error) {
      this.#logger.setLoggerError('EnterpriseSubscribeComponent', 'getUserRoles', error);
      return [];
    }
  }

  /**
   * Unlike getUserRoles it catches nothing, so a failed read rejects to the caller.
   */
  async getUsertypelist(): Promise<Option[]> {
    if (!this.form.get('role')) return [];
    // The file belongs to the enterprise of the dialog, not to the selected one. It maps role
    // names to types, and a role without an entry gives no options.
    const types = await this.#files.getDynamicJson<Record<string, TypeOption[] | undefined>>(
      this.modalData._id,
      'user_types',
      'list',
    );
    this.#types.set(types[ROLE] ?? []);
    // A copy, so that the caller can't change the array held in the signal.
    return [...this.#types()];
  }

  protected async subscribe(): Promise<void> {
    await this.form.submit({
      send: ({ values }) =>
        this.#collections
          .of(enterprise)
          .run('Subscribe', { user_type_id: values['type'], referral_code: values['code'] }, this.modalData._id),
      log: ['EnterpriseSubscribeComponent', 'subscribe'],
      // Sets the flag that makes showsForm false; the dialog stays open to show the text.
      exit: () => this.enableInfotext.set(true),
    });
  }

  /**
   * The profile is patched before anything else happens, so when the lookup or the patch fails,
   * the session goes on, the dialog stays open and the refusal is shown. It needs a userProfileId
   * in the dialog data.
   */
  protected async unSubscribe(): Promise<void> {
    const { _id, enterprise_name, shortName, userProfileId } = this.modalData;
    try {
      // The patch carries the whole lookup option as its status, not just the name INACTIVE.
      const status = (await this.#configuration.lookupOptions('USER_STATUSES')).find(
        ({ lookup_name }) => lookup_name === 'INACTIVE',
      );
      await this.#collections.of(userProfile).patch(userProfileId!, {
        is_enabled: false,
        enterprise: { enterprise_id: _id, enterprise_name, short_name: shortName },
        status,
        dependent_groups: [],
        unSubscribe: true,
      } as object);
      this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_UNSUBSCRIBE');
      // Leaving the enterprise one is working in ends the session; leaving another one keeps it,
      // though both ways navigate to the login page.
      const hasLeftSession = _id === this.#selectedId;
      if (hasLeftSession) this.#session.logoutUser();
      this.cancel();
      // Nobody can sign in to an enterprise that they have left; the server then finds another of theirs.
      await this.#router.navigateByUrl(hasLeftSession ? '/login?enterprise=any' : '/login');
    } catch (error) {
      this.#logger.setLoggerError('EnterpriseSubscribeComponent', 'presentAlertConfirm', error);
      this.#refusals.show(error);
    }
  }

  protected cancel(): void {
    this.#dialog.close();
  }
  protected logout(): void {
    this.cancel();
    // The request is started with session.me before the local logout below. It isn't awaited and
    // its failure is swallowed, so an unreachable server can't keep the person signed in here.
    this.#collections
      .of(userAccount)
      .run('Logout', {}, session.me)
      .catch(() => undefined);
    this.#session.logoutUser();
  }
}
