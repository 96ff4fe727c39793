/*
 * Lists the compliments about one person page by page and lets those with the right write, change
 * or delete them. All three changes go through #ask, which opens a dialog, sends the request when
 * it is submitted and reloads the list afterwards. The service does the requests, and GrowingList
 * holds the rows and follows `userId`.
 */
import { Component, inject, input } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { paginationCountsEnum } from '../../../domain/constants/figures.ts';
import { LONGEST_COMPLIMENT, type UserCompliment } from '../../../domain/sports/athletes/user-compliment.ts';
import { TimeAgoPipe } from '../../core/dates/time-ago.pipe.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { FormDialogs, type FormDialog } from '../../framework/forms/form-dialogs.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { ReadMoreComponent } from '../../framework/views/read-more.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { GrowingList } from '../../framework/lists/growing-list.ts';
import { personCard } from './cards.ts';
import { UserComplimentsService } from './user-compliments-service.ts';

const SOURCE = 'UserComplimentsComponent';
const PER_PAGE = paginationCountsEnum.COMPLIMENTS_PAGINATION_PER_PAGE_COUNT;
/**
 * The keys do three jobs: they name the right to check, and they end the translation keys of the
 * button and the toast. The values are the operation names for the log. A new key therefore needs
 * a right and both texts to exist.
 */
const OPERATIONS = { CREATE: 'createRecord', EDIT: 'updateRecord', DELETE: 'deleteRecord' } as const;
/**
 * Shared by the create and edit dialogs, so both hold the text to the same longest length.
 */
const TEXT_FIELD = {
  name: 'compliment',
  label: 'COMPLIMENTS.COMPLIMENT',
  control: 'textarea',
  required: true,
  max: LONGEST_COMPLIMENT,
} as const;

type Written = Pick<UserCompliment, 'compliment'>;

/** What people have written about an athlete, newest first. */
@Component({
  selector: 'app-user-compliments',
  imports: [AvatarComponent, ListNoticeComponent, MatButtonModule, ReadMoreComponent, TimeAgoPipe, TranslatePipe],
  templateUrl: './user-compliments.component.html',
  styleUrl: './user-compliments.component.scss',
})
export class UserComplimentsComponent {
  readonly userId = input.required<number>();
  readonly #service = inject(UserComplimentsService);
  readonly #forms = inject(FormDialogs);
  readonly #texts = inject(TranslateService);
  readonly #rights = inject(RightsService);
  /**
   * Taken once at construction; reading and creating both use this enterprise.
   */
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();

  protected readonly colours = inject(TextForms);
  protected readonly cardOf = personCard;
  protected readonly loginUserId = session.me;
  /**
   * The signal is passed uncalled: the list calls `read` with its value, and a required input has
   * no value yet at this point.
   */
  protected readonly complementdata = new GrowingList({
    params: this.userId,
    read: (id, page) => this.#service.getCompliments(id, this.#enterprise.enterprise_id, page, PER_PAGE, true),
    key: ({ _id }) => _id,
    log: [SOURCE, 'getComplimentsList'],
  });

  protected may(right: keyof typeof OPERATIONS): boolean {
    return this.#rights.can('USER_COMPLIMENTS', right);
  }

  protected createCompliments(): Promise<void> {
    // Fixed before the dialog opens, so the compliment goes to the person shown at that moment
    // even if userId changes while the text is being written.
    const about = { enterprise: this.#enterprise, user_profile_id: this.userId() };
    return this.#ask('CREATE', { layout: [TEXT_FIELD] }, ({ compliment }) =>
      this.#service.createCompliment({ ...about, compliment, is_enabled: true }),
    );
  }

  /**
   * Starts the dialog with the present text and sends back the text alone; the person and the
   * enterprise are not part of the request.
   */
  protected editCompliments({ _id, compliment }: UserCompliment): Promise<void> {
    return this.#ask('EDIT', { layout: [TEXT_FIELD], values: { compliment } }, (written) =>
      this.#service.editCompliment({ compliment: written.compliment }, _id),
    );
  }

  protected deleteCompliments({ _id }: UserCompliment): Promise<void> {
    const question = {
      text: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_DELETE',
      submitLabel: 'COMMON_BUTTONS.BUTTON_DELETE',
    };
    // An empty layout leaves just the question and its button, so the callback ignores what was
    // written.
    return this.#ask('DELETE', { ...question, layout: [] }, () => this.#service.deleteCompliment(_id));
  }

  /**
   * Resolves after the list has been reloaded, or right after the dialog when nothing was done.
   */
  async #ask(
    action: keyof typeof OPERATIONS,
    dialog: Omit<FormDialog<Written>, 'title'>,
    send: (written: Written) => Promise<unknown>,
  ): Promise<void> {
    // For EDIT the keys are COMPLIMENTS.COMPLIMENTS and COMMON_BUTTONS.BUTTON_EDIT, and their
    // translations are joined by a dash. `instant` does not wait for a language file: it gives
    // back the key while the text is not loaded.
    const words = ['COMPLIMENTS.COMPLIMENTS', `COMMON_BUTTONS.BUTTON_${action}`];
    const isDone = await this.#forms.ask<Written>({
      ...dialog,
      title: words.map((key) => this.#texts.instant(key) as string).join(' - '),
      submit: {
        // The cast rests on TEXT_FIELD being the one field of the layout and its name matching the
        // key in Written. For a deletion there is no such value, and none is read.
        send: ({ values }) => send(values as Written),
        toast: `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${action}`,
        log: [SOURCE, OPERATIONS[action]],
      },
    });
    // Rows are not patched by hand; a fresh read brings in what the server stored.
    if (isDone) await this.complementdata.reload();
  }
}
