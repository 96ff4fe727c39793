/*
 * Asks why something is reported and sends the report. The reasons are loaded when the popup
 * opens, a click on one is remembered, and the report button sends it in the form that a post, a
 * person or a chat message needs. The popup closes once the server has accepted the report; until
 * then, errors appear inside it and the person can try again.
 */
import { Component, inject, resource, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { MatRadioModule } from '@angular/material/radio';
import { TranslatePipe } from '@ngx-translate/core';
import type { LookupRef } from '../../../../domain/records/references.ts';
import { flaggedMessage, type MessageReport } from '../../../../domain/social/posts/reports/flagged-message.ts';
import { flaggedPost, type PostFlagReport } from '../../../../domain/social/posts/reports/flagged-post.ts';
import { flaggedUser, type UserFlagReport } from '../../../../domain/social/posts/reports/flagged-user.ts';
import { ConfigurationService, type LookupOption } from '../../../core/configuration/configuration-service.ts';
import { LoggerService } from '../../../core/logger.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { ReportedItemComponent } from './reported-item.component.ts';
import { sorted, type Reported } from './reported.ts';

/**
 * The report button stays enabled without a choice, so that a click can explain what is missing.
 * The area for the reasons has a minimum height, which keeps the popup from jumping when they
 * arrive.
 */
@Component({
  selector: 'app-report-popup',
  imports: [MatButtonModule, MatDialogModule, MatRadioModule, ReportedItemComponent, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'POSTS.WHAT_HAS_HAPPENED' | translate }}</h2>
    <mat-dialog-content>
      <app-reported-item [data]="data" />
      <mat-radio-group
        class="choices"
        [attr.aria-label]="'COMMON_FIELDS.REASON' | translate"
        [attr.aria-busy]="reasons.isLoading()"
      >
        @for (reason of reasons.value(); track reason.lookup_id) {
          <mat-radio-button [value]="reason.lookup_id" (change)="changereportType(reason)">
            {{ reason.NAME }}
          </mat-radio-button>
        } @empty {
          @if (!reasons.isLoading()) {
            <p role="alert">{{ 'MODERATION.NO_REASONS' | translate }}</p>
            <button matButton type="button" (click)="reasons.reload()">{{ 'LISTS.TRY_AGAIN' | translate }}</button>
          }
        }
      </mat-radio-group>
    </mat-dialog-content>
    @if (error()) {
      <p class="fault" role="alert">{{ error() | translate }}</p>
    }
    <mat-dialog-actions align="end">
      <button matButton type="button" mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
      <button matButton="filled" type="button" [disabled]="isSending()" (click)="postreport()">
        {{ 'COMMON_BUTTONS.BUTTON_REPORT' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styles: `
    mat-radio-group {
      display: grid;
      align-content: start;
      min-height: 160px;
      margin-top: 12px;
    }
    .fault {
      padding: 8px 24px 0;
      color: var(--danger-color);
    }
  `,
})
export class ReportPopupComponent {
  readonly #dialog = inject(MatDialogRef);
  readonly #configuration = inject(ConfigurationService);
  readonly #collections = inject(Collections);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  /**
   * Obtained once, when the popup is built, and sent with reports on posts and people. Reports on
   * messages go without it.
   */
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();
  /**
   * Undefined until a reason is clicked; `postreport` refuses to send before that.
   */
  #lookupObj?: LookupRef;

  protected readonly data = inject<Reported>(MAT_DIALOG_DATA);
  protected readonly error = signal('');
  protected readonly isSending = signal(false);
  protected readonly reasons = resource({
    // People have their own reasons, while posts and chat messages share the other set. A failed
    // load becomes an empty list, so the template shows its notice and a button that loads again.
    loader: () =>
      this.#configuration
        .lookupOptions(sorted(this.data).user ? 'REASONS_REPORT_USER' : 'REASONS_REPORT_POST')
        .catch(() => []),
  });

  protected changereportType({ lookup_id, lookup_name, description }: LookupOption): void {
    // Copies the three fields of a lookup reference, so that the option's display name isn't sent
    // along.
    this.#lookupObj = { lookup_id, lookup_name, description };
    // Removes the request to choose a reason, or the message of a failed attempt.
    this.error.set('');
  }

  protected async postreport(): Promise<void> {
    // The button is disabled through the same signal, but a second click can come before the view
    // is redrawn. This keeps the report from being sent twice.
    if (this.isSending()) return;
    if (!this.#lookupObj) return this.error.set('COMMON_VALIDATION_MESSAGES.VALID_PLEASE_SELECT_ANY_REASON');
    this.isSending.set(true);
    try {
      await this.#send(this.#lookupObj);
      // `ReportPopup.open` takes exactly `true` as sent, so the Close button, which passes no
      // `true`, counts as not reported. Closing comes after the `await`: a failed report leaves
      // the popup open with the chosen reason.
      this.#dialog.close(true);
      this.#notices.displaytoastMessage('MODERATION.REPORTED');
    } catch (failure) {
      this.#logger.setLoggerError('ReportPopupComponent', 'postreport', failure);
      this.error.set(this.#refusals.explain(failure));
    } finally {
      // Runs after success and failure alike; without it, the button would stay disabled after a
      // failure.
      this.isSending.set(false);
    }
  }

  /**
   * Tries post, then person, and treats what is left as a chat message. Each goes to the `report`
   * action of its own collection, with the reason under a different field name.
   */
  #send(reason: LookupRef): Promise<unknown> {
    const { post, user, message } = sorted(this.data);
    const enterprise = this.#enterprise;
    if (post) {
      // A post must have its author here. Without one this line throws, and `postreport` catches
      // that like a failed request. The author's `_id` is sent as `user_profile_id`.
      const { _id: user_profile_id, f_name, l_name, user_image_path, user_image_name } = post.created_by!;
      // The report carries a small copy of the post: its type, its owner and its first group. For
      // a post to the groups 4 and 9, in that order, only group 4 is named.
      return this.#collections.of(flaggedPost).run('report', {
        post_id: Number(post._id),
        post_flag_reason: reason,
        enterprise,
        post: {
          post_id: post._id,
          group: post.groups[0],
          post_type: post.post_type,
          post_owner: { user_profile_id, f_name, l_name, user_image_path, user_image_name },
        },
      } satisfies PostFlagReport);
    }
    if (user)
      return this.#collections.of(flaggedUser).run('report', {
        reported_user_profile: { user_profile_id: user.user_id, f_name: user.f_name, l_name: user.l_name },
        user_flag_reason: reason,
        enterprise,
      } satisfies UserFlagReport);
    // `message` is asserted, since the data is about one of three things and the other two have
    // returned above.
    return this.#collections.of(flaggedMessage).run('report', {
      conversationmessage: { conversation_message_id: Number(message!._id) },
      message_report_reason: reason,
    } satisfies MessageReport);
  }
}
