/*
 * Runs the invitation dialog, which has two modes: ticking enterprises in a searchable list, or
 * filling in a form for one that has no account. Searches replace the shown rows, while the ticks
 * live in a separate signal and survive them. Sending builds one body for the current mode and
 * hands it to the service. Afterwards the list mode closes the dialog, and the form mode keeps it
 * open and marks the invitation as sent.
 */
import { Component, computed, inject, signal, viewChildren } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { OTHER_ENTERPRISE, type OtherEnterprise } from '../../../../domain/admin/tenants/enterprise-invitation.ts';
import { aboutMail, appConfig } from '../../../core/environment.ts';
import { LoggerService } from '../../../core/logger.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { session } from '../../../core/session/session.ts';
import { InputComponent } from '../../../framework/controls/input.component.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { FoundCountComponent } from '../../../framework/table/found-count.component.ts';
import { type Candidate, type InvitationData, InviteService } from './invite-service.ts';

/**
 * The blank form. Updates copy the object instead of changing it, so this one constant can be used
 * for each reset.
 */
const NOBODY: OtherEnterprise = { enterpriseName: '', enterpriseEmail: '' };

/** Invites listed enterprises to a record, or one without an account by its name and address. */
@Component({
  selector: 'app-invite-enterprises',
  imports: [
    FoundCountComponent,
    AvatarComponent,
    InputComponent,
    MatButtonModule,
    MatCheckboxModule,
    MatDialogModule,
    TranslatePipe,
  ],
  templateUrl: './invite-enterprises.component.html',
  styleUrl: './invite-enterprises.component.scss',
})
export class InviteEnterprisesComponent {
  readonly #data = inject<InvitationData>(MAT_DIALOG_DATA);
  readonly #dialog = inject(MatDialogRef);
  readonly #service = inject(InviteService);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  /**
   * The inviting enterprise: it is taken out of the candidates and sent along as
   * loggedEnterpriseId.
   */
  readonly #hostId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;
  /**
   * The invitations that the record already had when the dialog opened. They are sent again
   * together with the new ones.
   */
  readonly #invited = this.#data.selectedRecordObj.invited_enterprises ?? [];
  /**
   * Number of the latest search, by which a reply can tell whether it is outdated.
   */
  #loads = 0;

  protected readonly title = `COMMON_PAGE_TITLES.${this.#data.enterpriseType ?? 'ENTERPRISE'}`;
  protected readonly limits = OTHER_ENTERPRISE;
  protected readonly inputs = viewChildren<InputComponent>('other');
  /**
   * A set of ids, for quick checks of whether a candidate was invited before this dialog.
   */
  protected readonly invitedEnterpriseIds = new Set(this.#invited.map(({ enterprise_id }) => enterprise_id));
  /** Nothing until the first reply. */
  protected readonly searchedEnterprisesList = signal<readonly Candidate[] | undefined>(undefined);
  /** In the order ticked; ticks outlast searches. */
  protected readonly pending = signal<readonly Candidate[]>([]);
  protected readonly invitedOtherEnterpriseObj = signal(NOBODY);
  /**
   * Tells the two modes apart: true for the form, false for the list.
   */
  protected readonly isInviteOthersClicked = signal(false);
  protected readonly isInvitedOtherActionClicked = signal(false);
  protected readonly askAgain = aboutMail('COMMON_VALIDATION_MESSAGES.VALID_INVITE_ENTERPRISE_INVITE_AGAIN');
  /** While it is sent. */
  readonly #isSending = signal(false);
  /**
   * The list needs at least one tick; the form can be submitted without any, and its inputs are
   * checked in inviteEnterprises.
   */
  protected readonly isSubmitButtonDisabled = computed(
    () => this.#isSending() || (!this.isInviteOthersClicked() && !this.pending().length),
  );

  constructor() {
    // The first load is an empty search; it handles its own errors, so the promise can be dropped.
    void this.getEnterprisesListToInvite('');
  }

  async getEnterprisesListToInvite(search: string): Promise<void> {
    const load = ++this.#loads;
    const parent = session.selectedEnterprise?.parent_enterprise_id;
    try {
      // The parent may be an object or a bare id. The optional access is needed because typeof
      // null is "object" too.
      const parentId = typeof parent === 'object' ? parent?._id : parent;
      const reply = await this.#service.getEnterprisesListToInvite(parentId, this.#data.enterpriseType, search);
      // Drops a reply that a newer search has overtaken: if search 2 answers after search 3 has
      // started, load is 2 and #loads is 3, so the rows of search 3 aren't overwritten.
      if (load !== this.#loads) return;
      const rows = reply.filter(({ _id }) => _id !== this.#hostId);
      // A search shows its hits as they come. Without one, the ticked rows lead and are left out
      // of the rest, so that none appears twice.
      this.searchedEnterprisesList.set(
        search ? rows : [...this.pending(), ...rows.filter((row) => !this.isInvited(row))],
      );
    } catch (error) {
      this.#logger.setLoggerError('InviteEnterprisesComponent', 'getEnterprisesListToInvite', error);
      this.#refusals.show(error);
      // Keeps the rows already shown. After a failed first load the list becomes empty instead of
      // undefined, which ends the waiting state.
      this.searchedEnterprisesList.update((rows) => rows ?? []);
    }
  }

  /**
   * Asks about ticks in this dialog, not about earlier invitations; those are in
   * invitedEnterpriseIds.
   */
  protected isInvited({ _id }: Candidate): boolean {
    return this.pending().some((one) => one._id === _id);
  }

  protected iconOf({ enterprise_icon_file_path: folder, enterprise_icon: name }: Candidate): string | undefined {
    return folder && name ? `${folder}/${name}` : undefined;
  }

  protected changeCheckBoxValue(isTicked: boolean, row: Candidate): void {
    // The row is removed first and then added at the end if ticked, so a repeated tick makes no
    // duplicate. Rows are compared by id because each search delivers new objects.
    this.pending.update((rows) => [...rows.filter(({ _id }) => _id !== row._id), ...(isTicked ? [row] : [])]);
  }

  protected changeInputFieldValue(field: keyof OtherEnterprise, value: string): void {
    this.invitedOtherEnterpriseObj.update((other) => ({ ...other, [field]: value }));
  }

  /**
   * Starts the form afresh, also after an invitation has been sent, so that another one can
   * follow.
   */
  protected inviteOtherEnterprises(): void {
    this.invitedOtherEnterpriseObj.set(NOBODY);
    this.isInviteOthersClicked.set(true);
    this.isInvitedOtherActionClicked.set(false);
    for (const input of this.inputs()) input.clearmessage();
  }

  /** Back from the form to the list. */
  protected cancelPopup(): void {
    this.isInviteOthersClicked.set(false);
    // Reloading with an empty search puts the ticked rows back on top.
    void this.getEnterprisesListToInvite('');
  }

  protected async inviteEnterprises(): Promise<void> {
    const isOther = this.isInviteOthersClicked();
    // filter calls isValid on every input, whereas some would stop at the first faulty one.
    const faulty = this.inputs().filter((input) => !input.isValid());
    if (this.isSubmitButtonDisabled() || faulty.length) return;
    const { recordId, apiURL, selectedRecordObj } = this.#data;
    // The flag sets the new entries apart from the earlier ones in the same array.
    const added = this.pending().map(({ _id }) => ({ enterprise_id: _id, newlyInvited: true }));
    // The list mode sends the full array of invitations: with two earlier ones and three ticks it
    // has five entries. The form mode sends the name and address instead, and the ticks stay out
    // of it.
    const body = {
      domainUrl: appConfig.domainUrl,
      loggedEnterpriseId: this.#hostId,
      ...(isOther
        ? { invitedOtherEnterprise: this.invitedOtherEnterpriseObj() }
        : { invited_enterprises: [...this.#invited, ...added] }),
      selectedRecordObj,
    };
    // Disables the button through isSubmitButtonDisabled, so a second click during the request
    // returns early.
    this.#isSending.set(true);
    try {
      await this.#service.inviteEnterprises(body, recordId, apiURL);
    } catch (error) {
      this.#logger.setLoggerError('InviteEnterprisesComponent', 'inviteEnterprises', error);
      // Leaves before the success message, with the dialog and the input kept for another try. The
      // finally block still runs and enables the button again.
      return this.#refusals.show(error);
    } finally {
      this.#isSending.set(false);
    }
    const done = 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_INVITE';
    // Who isn't here yet hears of it by mail alone.
    this.#notices.displaytoastMessage(isOther ? aboutMail(done) : done);
    if (isOther) this.isInvitedOtherActionClicked.set(true);
    else this.#dialog.close();
  }
}
