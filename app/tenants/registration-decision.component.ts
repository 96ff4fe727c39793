/*
 * Shows the buttons for deciding on a registration and sends the decision as a patch of one flag.
 * Both buttons go through `#decide`, which reports success as a boolean, and the caller then
 * either leaves the page or offers the step to the enterprise form. The record input is not
 * changed by a decision, so the outcome is kept in local signals that start from the record and
 * are overwritten after a successful patch.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { enterpriseRegistration, type EnterpriseRegistration } from '../../domain/tenants/enterprise-registration.ts';
import { LoggerService } from '../core/logger.ts';
import { PageNavigation } from '../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../core/notices/ui-utils.ts';
import { Collections } from '../core/rest/collections.ts';
import { Refusals } from '../core/rest/refusals.ts';
import { RightsService } from '../core/rights/rights-service.ts';
import { ButtonComponent } from '../framework/controls/button.component.ts';
import { enterprises } from './enterprises.ts';

/**
 * Approves or rejects a registration. On its approve page, who has approved goes on to make the enterprise; elsewhere
 * the page has done its work with the decision.
 */
@Component({
  selector: 'app-registration-decision',
  imports: [ButtonComponent, TranslatePipe],
  styleUrl: '../framework/views/record-page.scss',
  template: `
    @if (error()) {
      <p class="fault" role="alert">{{ error() | translate }}</p>
    }
    <div class="actions">
      @if (isActionListEnabled()) {
        <app-button label="COMMON_BUTTONS.BUTTON_APPROVE" [disabled]="isSubmitButtonDisabled()" (buttonOnClick)="approveRequest()" />
        <app-button label="COMMON_BUTTONS.BUTTON_REJECT" [primary]="false" [disabled]="isSubmitButtonDisabled()" (buttonOnClick)="rejectRequest()" />
      } @else if (enterpriseCreateButtonEnabled()) {
        <app-button [label]="createLabel()" [disabled]="isSubmitButtonDisabled()" (buttonOnClick)="redirectToEnterpriseCreate()" />
      }
      <app-button label="COMMON_BUTTONS.BUTTON_CANCEL" [primary]="false" (buttonOnClick)="cancelBtn()" />
    </div>
  `,
})
export class RegistrationDecisionComponent {
  readonly record = input.required<EnterpriseRegistration>();
  readonly mode = input<string>();
  readonly #route = inject(ActivatedRoute);
  readonly #router = inject(Router);
  readonly #registrations = inject(Collections).of(enterpriseRegistration);
  readonly #navigation = inject(PageNavigation);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  readonly #rights = inject(RightsService);
  readonly #texts = inject(TranslateService);
  /**
   * Read once from the last segment of the route when the component is created. It decides both
   * whether the create button can appear and where an approval leads.
   */
  readonly #isApprovePage = this.#route.snapshot.url.at(-1)?.path === 'approve';

  protected readonly error = signal('');
  protected readonly isSubmitButtonDisabled = signal(false);
  /**
   * Linked to the record but writable: `#decide` sets it to true at once, and a new record brings
   * it back to that record's own flags.
   */
  readonly #decided = linkedSignal(() => this.record().is_active || this.record().is_rejected);
  protected readonly isActionListEnabled = computed(
    () => !this.#decided() && this.#rights.can('ENTERPRISE_REGISTRATION_APPROVALS', 'APPROVE'),
  );
  /**
   * For a registration that was approved earlier this comes from the record. After an approval on
   * this page the record may still say inactive, so `approveRequest` sets it by hand.
   */
  protected readonly enterpriseCreateButtonEnabled = linkedSignal(
    () => this.#isApprovePage && this.record().is_active && this.#rights.can('ENTERPRISES', 'CREATE'),
  );
  protected readonly createLabel = computed(() =>
    ['COMMON_BUTTONS.BUTTON_CREATE', 'COMMON_PAGE_TITLES.ENTERPRISE'].map((key) => this.#texts.instant(key) as string).join(' '),
  );

  protected async approveRequest(): Promise<void> {
    // A failed patch ends here, with the error on the page and the approve and reject buttons
    // still there for another try. On success `#decided` has already hidden them, which makes room
    // in the template for the create button.
    if (!(await this.#decide({ is_active: true }, 'TOAST_REQUEST_APPROVED_SUCCESSFULLY'))) return;
    if (this.#isApprovePage) this.enterpriseCreateButtonEnabled.set(this.#rights.can('ENTERPRISES', 'CREATE'));
    else await this.cancelBtn();
  }
  protected async rejectRequest(): Promise<void> {
    // A rejection leaves from the approve page too, as there is no enterprise to create from it.
    if (await this.#decide({ is_rejected: true }, 'TOAST_REQUEST_REJECTED_SUCCESSFULLY')) await this.cancelBtn();
  }
  protected cancelBtn(): Promise<void> {
    return this.#navigation.returnOr('/enterprises/registrations');
  }
  protected async redirectToEnterpriseCreate(): Promise<void> {
    // Only the id travels, as `enterpriseRegId` in the query; the values of the registration are
    // not passed along.
    await this.#router.navigate([`${enterprises.base}/create`], { queryParams: { enterpriseRegId: this.record()._id } });
  }

  /**
   * Never rejects on a failed patch: it logs the failure, puts the explanation into `error` and
   * returns false, so callers need only test the result.
   */
  async #decide(decision: Partial<EnterpriseRegistration>, toast: string): Promise<boolean> {
    // Disabled for as long as the request runs, so that a second press cannot send another
    // decision; `finally` enables the buttons again in both outcomes.
    this.isSubmitButtonDisabled.set(true);
    this.error.set('');
    try {
      await this.#registrations.patch(this.record()._id, decision);
      this.#decided.set(true);
      this.#notices.displaytoastMessage(`COMMON_TOAST_MESSAGES.${toast}`);
      // Told only after the patch has succeeded, so that listeners to this event do not react to a
      // decision that was refused.
      this.#navigation.changeEvent('enterpriseregistrationapprovals');
      return true;
    } catch (error) {
      // The name of the flag that was sent, `is_active` or `is_rejected`, tells in the log which
      // decision failed.
      this.#logger.setLoggerError('registration-decision', Object.keys(decision).join(), error);
      this.error.set(this.#refusals.explain(error));
      return false;
    } finally {
      this.isSubmitButtonDisabled.set(false);
    }
  }
}
