import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { isFrom, mayDelete, mayEdit, type ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { friendOf, mayWriteIn, type Conversation } from '../../../domain/messaging/chat/conversation.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { ActionSheet, type SheetEntry } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { GENERAL_WARNING } from '../../../domain/records/error-text.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { PersonActions, ReportPopup } from '../../social/index.ts';
import { byTranslatedText, faceOf, failureTexts } from './chat-labels.ts';
import { ChatRoom } from './chat-room.ts';
import { ChatdetailsService } from './chatdetails-service.ts';
import { ForwardDialogComponent } from './forward-dialog.component.ts';
import { MessageFiles } from './message-files.ts';
import { MessageInfoComponent } from './message-info.component.ts';
import { ParentMessageDialogComponent } from './parent-message-dialog.component.ts';

const entry = (text: string, icon: string, handler: () => unknown, ...conditions: unknown[]): SheetEntry[] =>
  conditions.every(Boolean) ? [{ text, icon, handler }] : [];

/** What can be done with the open conversation and with its messages. */
@Injectable()
export class ChatMenus {
  readonly #room = inject(ChatRoom);
  readonly #service = inject(ChatdetailsService);
  readonly #files = inject(MessageFiles);
  readonly #people = inject(PersonActions);
  readonly #reports = inject(ReportPopup);
  readonly #sheet = inject(ActionSheet);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(UiUtilsService);
  readonly #texts = inject(TranslateService);
  readonly #router = inject(Router);
  readonly #pages = inject(PageNavigation);
  readonly #screen = inject(Screen);
  readonly #logger = inject(LoggerService);
  readonly #failureText = failureTexts();

  readonly voiceCallEnabled = signal(false);

  constructor() {
    inject(ConfigurationService)
      .getgeneralsettings(session.selectedEnterpriseId)
      .then(({ rows }) =>
        this.voiceCallEnabled.set(rows[0].configoption_json.generalConfigOptions?.['voice_calling'] === true),
      )
      .catch((error: unknown) => this.#logger.setLoggerError('ChatMenus', 'getgeneralsettings', error));
  }

  actionSheets(one: Conversation): Promise<void> {
    const call = entry(
      'COMMON_FIELDS.CALL',
      'phone',
      () => this.voipcall(one),
      this.voiceCallEnabled(),
      !one.is_out_of_reach,
    );
    const details = entry('COMMON_FIELDS.DETAILS', 'user', () => this.details(one), !friendOf(one)?.is_closed);
    const sorted = (...entries: SheetEntry[][]) =>
      byTranslatedText(entries.flat(), (key) => this.#texts.instant(key) as string);
    const present = (entries: SheetEntry[]) => this.#sheet.present(entries, faceOf(one).name);
    const blocked = one.blocked_user_profile_id;
    if (one.group)
      return present(
        sorted(
          entry('COMMON_BUTTONS.BUTTON_VIEW_GROUP', 'users', () => this.details(one)),
          call,
        ),
      );
    if (blocked) {
      const unblock = () => this.blockMessages(one, false);
      const isBlocker = blocked.user_profile_id !== this.#room.me;
      return present([...details, ...entry('COMMON_BUTTONS.BUTTON_UNBLOCK', 'unlock', unblock, isBlocker)]);
    }
    const locate = () =>
      this.#attempt('locateUser', async () => {
        if (!(await this.#people.locateUser(friendOf(one)!._id, 'messagehistory')))
          this.#notices.displayNotice('NOTIFICATIONS.VALID_LOCATION_NOT_FOUND', 2000);
      });
    const isOther = friendOf(one)!.user_id !== session.userId;
    const block = entry('COMMON_BUTTONS.BUTTON_BLOCK', 'ban', () => this.blockMessages(one, true), isOther);
    return present(sorted(details, entry('NOTIFICATIONS.LOCATE', 'location-dot', locate), call, block));
  }

  async ActionSheetsmes(message: ChatMessage): Promise<void> {
    const { me, replyingTo, editing, chosen } = this.#room;
    const mayWrite = mayWriteIn(this.#room.conversation()!);
    const compose = (as: typeof editing) => () => {
      for (const mode of [replyingTo, editing]) mode.set(mode === as ? message : undefined);
    };
    const info = () =>
      this.#dialogs.open(MessageInfoComponent, {
        data: message,
        width: '440px',
        panelClass: 'present-message-info-list',
        autoFocus: 'dialog',
      });
    const entries = [
      entry('CHAT.REPLY', 'reply', compose(replyingTo), mayWrite),
      this.#copy(message),
      entry('CHAT.FORWARD', 'share', () => chosen.set([message._id])),
      entry(
        'COMMON_BUTTONS.BUTTON_DOWNLOAD',
        'download',
        () => this.#files.download(message),
        message.message_file_name,
      ),
      entry('COMMON_BUTTONS.BUTTON_EDIT', 'pen', compose(editing), mayWrite && mayEdit(message, me)),
      entry('COMMON_BUTTONS.BUTTON_MESSAGE_INFO', 'circle-info', info, isFrom(message, me)),
      entry(
        'COMMON_BUTTONS.BUTTON_REPORT',
        'flag',
        () => this.#reports.open({ ...message, ticks: false }),
        !isFrom(message, me),
      ),
      entry('COMMON_BUTTONS.BUTTON_DELETE', 'trash-can', () => this.#delete(message), mayDelete(message, me)),
    ];
    if (message.is_deleted) this.#notices.displayWarningMessage(GENERAL_WARNING);
    else await this.#sheet.present(entries.flat());
  }

  /** For a message that the server does not have yet. */
  waitingSheet(message: ChatMessage): Promise<void> {
    const discard = () =>
      this.#service.queue.discard(message.offline_msg_id!) || this.#notices.displayWarningMessage(GENERAL_WARNING);
    return this.#sheet.present([...this.#copy(message), ...entry('OUTBOX.DISCARD', 'trash-can', discard)]);
  }

  async openPopup(): Promise<void> {
    const config = { data: this.#room.chosen(), width: '480px', panelClass: 'forwardmessage', autoFocus: 'dialog' };
    if (!(await this.#dialogs.open<boolean>(ForwardDialogComponent, config))) return;
    this.#room.chosen.set([]);
    this.#notices.displaytoastMessage('CHAT.FORWARDED');
  }

  async showParent(data: ChatMessage): Promise<void> {
    await this.#dialogs.open(ParentMessageDialogComponent, {
      data,
      id: 'parentMessageViewExampleModal',
      width: '480px',
      autoFocus: 'dialog',
    });
  }

  details(one: Conversation): Promise<boolean> {
    if (!one.group) return this.#router.navigateByUrl(`/myprofile/${friendOf(one)!._id}/view`);
    LocalStorageUtils.storeValue(storageKeysEnum.PREVIOUS_PAGE, 'messages/chatdetails');
    return this.#router.navigateByUrl(
      `/groups/groups/${one.group.group_id}/${this.#screen.phoneWindow() ? 'mobileview' : 'view'}`,
    );
  }

  async voipcall(one: Conversation): Promise<void> {
    if (one.group) {
      await this.#pages.clearRouteCache('groups');
      await this.#router.navigateByUrl(`/groups/groups/${one.group.group_id}/groupcallinvite`);
      return;
    }
    const { _id, f_name, l_name } = friendOf(one)!;
    this.#service.changeMessage(one);
    await this.#people.call({ user_id: _id, f_name, l_name });
  }

  blockMessages(one: Conversation, block: boolean): Promise<void> {
    return this.#attempt('blockMessages', async () =>
      this.#room.conversation.set(await this.#service.blockMessages(one, block)),
    );
  }

  #copy({ plain_text }: ChatMessage): SheetEntry[] {
    const copy = () => this.#attempt('copy', () => navigator.clipboard.writeText(plain_text));
    return entry('CHAT.COPY', 'copy', copy, plain_text && navigator.clipboard);
  }

  async #delete({ _id }: ChatMessage): Promise<void> {
    if (!(await this.#dialogs.confirm('CHAT.CONFIRM_DELETE'))) return;
    await this.#attempt('deleteMessage', async () => this.#room.take(await this.#service.delete(_id)));
  }

  async #attempt(operation: string, run: () => Promise<unknown>): Promise<void> {
    try {
      await run();
    } catch (error) {
      this.#logger.setLoggerError('ChatMenus', operation, error);
      this.#notices.displayWarningMessage(this.#failureText(error));
    }
  }
}
