/*
 * Shows a record's history and lets its last line be answered in a dialog. The stored lines aren't
 * touched: the answer is the field's value, and `entries` lays it over the last line for the
 * table, the comparison in `isAnswered` and what `sent` returns. Without an answer `isValid`
 * refuses and sets a message, and `focus` opens the dialog and submits the form once there is one.
 */
import { Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import type { LookupType } from '../../../domain/constants/lookup-types.ts';
import {
  isRejection,
  isSubmission,
  type LogAction,
  LONGEST_ACTION_COMMENT,
} from '../../../domain/records/action-history.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { ButtonComponent } from '../controls/button.component.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { FormDialogs } from '../forms/form-dialogs.ts';
import { shown } from '../forms/form-field.ts';
import type { Layout } from '../forms/layout.ts';
import { ActionTableComponent } from './action-table.component.ts';
import { type ActionDisplay, ActionTexts } from './action-texts.ts';

type Answer = ActionDisplay & { action_taken: LookupRef; action_comment: string };
interface Given {
  /**
   * The complete line that takes the place of the last one.
   */
  readonly line: LogAction;
  /** What the line said before. */
  readonly to?: LookupRef;
}

/** A record's history with the dialog in which its last line is answered. Earlier lines open to be read. */
@Component({
  selector: 'app-action-block-field',
  imports: [ActionTableComponent, ButtonComponent],
  template: `
    <app-action-table [title]="field().label()" [entries]="entries()" [message]="message()" (chosen)="open($event)" />
    @if (entries().length) {
      <app-button
        icon="reply"
        [label]="isAnswered() ? 'ACTION_HISTORY.CHANGE_ANSWER' : 'ACTION_HISTORY.ANSWER'"
        [primary]="!isAnswered()"
        (buttonOnClick)="open(entries().length - 1)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
    app-button {
      justify-self: start;
    }
  `,
})
export class ActionBlockFieldComponent extends BoundControl {
  /**
   * The history's path in the record, and the key under which `sent` returns it.
   */
  readonly of = input.required<string>();
  readonly answers = input.required<LookupType>();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef);
  readonly #dialogs = inject(FormDialogs);
  readonly #configuration = inject(ConfigurationService);
  readonly #display = inject(ActionTexts);

  /**
   * A record without a history counts as an empty one.
   */
  readonly #stored = computed(() => (valueAt(this.field().form().place().record, this.of()) ?? []) as LogAction[]);
  protected readonly entries = computed((): readonly LogAction[] => {
    const [stored, given] = [this.#stored(), this.field().value() as Given | null | undefined];
    // The history may grow meanwhile. Once somebody else has answered, there is nothing left to answer.
    const isOpen = given && given.to?.lookup_id === stored.at(-1)?.action_taken?.lookup_id;
    // If the last line said 5 when it was answered with 8, `to` is 5 and the 8 is shown while the
    // stored line still says 5. Once that says 9, the stored history shows unchanged. `with`
    // copies the array, so the record keeps its own.
    return isOpen ? stored.with(-1, given.line) : stored;
  });
  /**
   * Falls back to empty whenever the entries change, so the request for an answer goes away once
   * one is given.
   */
  protected readonly message = linkedSignal({ source: this.entries, computation: () => '' });
  /**
   * Compares with the stored line, so confirming the dialog unchanged is no answer. The same
   * action with a new comment is one; a missing comment equals an empty one.
   */
  protected readonly isAnswered = computed(() => {
    const [stored, last] = [this.#stored().at(-1), this.entries().at(-1)];
    return (
      last?.action_taken?.lookup_id !== stored?.action_taken?.lookup_id ||
      (last?.action_comment ?? '') !== (stored?.action_comment ?? '')
    );
  });

  /**
   * Writes the message as well, so it can't be called from within a `computed`.
   */
  override isValid(): boolean {
    this.message.set(this.isAnswered() ? '' : 'ACTION_HISTORY.ANSWER_FIRST');
    return this.isAnswered();
  }
  /**
   * The whole history with the answer in it, not the new line alone.
   */
  sent(): object {
    return { [this.of()]: this.entries() };
  }
  /** A form that is submitted without an answer asks for one, and goes on with it. */
  override focus(): void {
    // After cancelling, or an answer that changes nothing, `open` gives false and the form isn't
    // submitted, which would only ask again. `requestSubmit` raises the submit event, which
    // `submit` would skip.
    void this.open(this.entries().length - 1).then(
      (isAnswered) => isAnswered && this.#host.nativeElement.closest('form')?.requestSubmit(),
    );
  }

  /**
   * Resolves to true only if the last line now differs from the stored one.
   */
  protected async open(place: number): Promise<boolean> {
    const entry = this.entries()[place];
    // An empty history asks for place -1 and ends here.
    if (!entry) return false;
    const isLast = place === this.entries().length - 1;
    const { enterprise, record } = this.field().form().place();
    // The record's `answered_by`, where there is one, goes before the person named in the line.
    const actor = (record?.['answered_by'] as LogAction['acted_by']) ?? entry.acted_by;
    // The time is that of opening the dialog, not of confirming it.
    const answering = { ...entry, action_date: new Date().toISOString(), acted_by: actor, recorded_by: undefined };
    // A submission has no answer yet, so action and notes start empty. An answer given before is
    // filled in and can be changed.
    const answer = await this.#dialogs.ask<Answer>({
      title: isLast ? 'COMMON_BUTTONS.BUTTON_RESPOND' : 'ACTION_HISTORY.ACTION',
      layout: [
        { name: 'date_display', ...shown<Answer>('COMMON_FIELDS.DATE') },
        { name: 'acted_by_display', ...shown<Answer>('ACTION_HISTORY.ACTED_BY') },
        ...(isLast ? this.#answerFields(enterprise.enterprise_id) : READ_FIELDS),
      ],
      values: {
        ...this.#display.of(isLast ? answering : entry),
        ...(!isSubmission(entry.action_taken) && {
          action_taken: entry.action_taken,
          action_comment: entry.action_comment,
        }),
      },
      submitLabel: isLast ? 'COMMON_BUTTONS.BUTTON_OK' : '',
      cancelLabel: isLast ? undefined : 'COMMON_BUTTONS.BUTTON_CLOSE',
      ids: { dialog: 'exampleModal' },
    });
    // Earlier lines are there to be read, so whatever their dialog returns is dropped.
    if (!answer || !isLast) return false;
    const { action_taken, action_comment } = answer;
    const line = { ...answering, action_taken: action_taken!, action_comment: action_comment?.trim() ?? '' };
    // `to` comes from the stored line, not the shown one. Changing an answer a second time
    // therefore still compares with what the record holds.
    this.field().change({ line, to: this.#stored().at(-1)?.action_taken } satisfies Given);
    // Asked after the change, so it judges the new answer.
    return this.isAnswered();
  }

  #answerFields(enterpriseId: number): Layout<Answer> {
    return [
      {
        name: 'action_taken',
        label: 'ACTION_HISTORY.ACTION',
        control: 'select',
        required: true,
        wide: true,
        pick: 0,
        store: 'lookup',
        clears: ['action_comment'],
        // Submissions are left out, because `open` treats a line with one as not answered yet.
        options: async () =>
          (await this.#configuration.lookupOptions(this.answers(), '', enterpriseId)).filter(
            (option) => !isSubmission(option),
          ),
      },
      {
        name: 'action_comment',
        label: 'COMMON_FIELDS.NOTES',
        control: 'textarea',
        max: LONGEST_ACTION_COMMENT,
        // Depends on the action chosen at the moment: a rejection needs a reason, other answers
        // may go without.
        required: ({ values }) => isRejection(values.action_taken),
      },
    ];
  }
}

/**
 * May stand below the class, as it is first read when a dialog opens.
 */
const READ_FIELDS: Layout<Answer> = [
  { name: 'action_display', ...shown<Answer>('ACTION_HISTORY.ACTION') },
  { name: 'comment_display', ...shown<Answer>('COMMON_FIELDS.NOTES'), wide: true },
];
