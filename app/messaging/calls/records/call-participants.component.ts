/*
 * Shows a call's participants with a switch each, and saves the switches that differ from the
 * record. The switches edit a local copy of the list; the record itself stays untouched and serves
 * as the baseline for finding changes. Saving sends the changed rows and then leaves for the call
 * list, while a failure is logged and shown and the edits stay. The same comparison tells the
 * guard for unsaved input whether there is something to lose.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatSlideToggleModule } from '@angular/material/slide-toggle';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { CallParticipant, CallPerson, CallRecord } from '../../../../domain/messaging/call-record.ts';
import { isActiveParticipant } from '../../../../domain/messaging/call-rules.ts';
import { fullName } from '../../../../domain/records/person.ts';
import { CallrecordService } from '../../../core/calls/callrecord-service.ts';
import { LoggerService } from '../../../core/logger.ts';
import { UnsavedInput } from '../../../core/navigation/unsaved-input.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import type { Mode } from '../../../framework/forms/form-context.ts';
import { PersonActions } from '../../../social/index.ts';
import { CallAvatarComponent } from '../call-avatar.component.ts';
import { CallTimePipe } from '../call-time.pipe.ts';

/** Who took part in a call, and whom calling again rings. */
@Component({
  selector: 'app-call-participants',
  imports: [CallAvatarComponent, CallTimePipe, MatButtonModule, MatSlideToggleModule, TranslatePipe],
  template: `
    <ul>
      @for (one of participants(); track one.user_profile_id._id) {
        @let name = fullName(one.user_profile_id);
        @let locate = ('COMMON_BUTTONS.BUTTON_LOCATE' | translate) + ': ' + name;
        <li class="person">
          <app-call-avatar [person]="one.user_profile_id" />
          <span class="lines">
            {{ name }}
            @if (one.joined_at) {
              <small
                >{{ 'NEW_VARIABLES.CALL_JOINED' | translate }}:
                <span class="moment">{{ one.joined_at | callTime }}</span></small
              >
            } @else {
              <small>{{ 'CALL.PARTICIPANT.' + ($first ? 'CALLER' : one.participant_status) | translate }}</small>
            }
          </span>
          <button
            matIconButton
            type="button"
            [title]="locate"
            [attr.aria-label]="locate"
            (click)="locateUser(one.user_profile_id)"
          >
            <i class="fas fa-location-dot" aria-hidden="true"></i>
          </button>
          <mat-slide-toggle
            [checked]="isActive(one)"
            [aria-label]="('CALL.RING_AGAIN' | translate) + ': ' + name"
            (change)="set(one, $event.checked)"
          />
        </li>
      }
    </ul>
    <div class="save">
      <small>{{ 'CALL.ACTIVE_ARE_RUNG' | translate }}</small>
      <button matButton="outlined" type="button" [disabled]="isSaving()" (click)="update()">
        {{ 'CALL.SAVE' | translate }}
      </button>
    </div>
  `,
  styleUrl: '../people-rows.scss',
  styles: `
    :host {
      display: block;
      max-width: 560px;
    }
    .save {
      display: flex;
      gap: 16px;
      align-items: center;
      margin-top: 8px;
    }
    .save small {
      flex: 1;
    }
  `,
})
export class CallParticipantsComponent {
  readonly #records = inject(CallrecordService);
  readonly #people = inject(PersonActions);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);
  readonly #notices = inject(UiUtilsService);
  readonly mode = input<Mode>();
  readonly record = input<CallRecord | null>();

  protected readonly fullName = fullName;
  protected readonly isActive = isActiveParticipant;
  /**
   * A writable copy that starts again from the record whenever the record input changes, which
   * discards edits not yet saved. Without a record the list is empty.
   */
  protected readonly participants = linkedSignal(() => this.record()?.participants ?? []);
  /**
   * Compares by position, so the local list must keep the record's order and length; set() does,
   * as it only maps. It is activity that is compared, not object identity: a row replaced by a
   * copy that is just as active as before doesn't count as changed. The record can be asserted
   * here because the callback runs only for rows, and rows come from a record.
   */
  readonly #changed = computed(() =>
    this.participants().filter(
      (one, i) => isActiveParticipant(one) !== isActiveParticipant(this.record()!.participants[i]!),
    ),
  );
  protected readonly isSaving = signal(false);

  constructor() {
    // Must stay in the constructor, where inject() is allowed. Input counts as unsaved only while
    // no save is running, so that the navigation at the end of update() isn't taken for leaving
    // with lost edits.
    inject(UnsavedInput).watch(() => this.#changed().length > 0 && !this.isSaving());
  }

  /**
   * Finds the row by identity, so the caller must pass the object that is in the list now, as the
   * template does. For example, switching off the second of three rows gives a new array with a
   * new second object whose status is 'INACTIVE', and the first and third objects are reused. The
   * new array is what makes the signal notify its readers.
   */
  protected set(changed: CallParticipant, isActive: boolean): void {
    const status = isActive ? 'ACTIVE' : 'INACTIVE';
    this.participants.update((all) => all.map((one) => (one === changed ? { ...one, status } : one)));
  }

  protected async update(): Promise<void> {
    // Others may join or leave the call meanwhile.
    const participants = this.#changed().map((one) => ({ ...one, participantName: one.user_profile_id.f_name }));
    // Raised before the first await: it disables the button against a second click, and quiets the
    // guard for unsaved input.
    this.isSaving.set(true);
    try {
      await this.#records.update(this.record()!._id, { participants });
      // Reached only when the record was saved, as a refusal jumps to the catch.
      await this.#router.navigateByUrl('/callrecords');
    } catch (error) {
      this.#logger.setLoggerError('CallParticipantsComponent', 'update', error);
      this.#refusals.show(error);
    }
    // Runs after a failure too, because the catch doesn't rethrow; the button then works again and
    // the edits count as unsaved once more.
    this.isSaving.set(false);
  }

  protected async locateUser({ _id }: CallPerson): Promise<void> {
    try {
      // A falsy answer means that no location could be shown, which the user is told in a notice;
      // a thrown error is treated as a refusal instead.
      if (!(await this.#people.locateUser(_id, 'callhistory')))
        this.#notices.displayNotice('NOTIFICATIONS.VALID_LOCATION_NOT_FOUND', 2000);
    } catch (error) {
      this.#logger.setLoggerError('CallParticipantsComponent', 'locateUser', error);
      this.#refusals.show(error);
    }
  }
}
