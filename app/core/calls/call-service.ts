import { inject, Injectable } from '@angular/core';
import { MatDialog, type MatDialogRef } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, Subject, type Subscription } from 'rxjs';
import { callConstantsEnum } from '../../../domain/constants/calls.ts';
import { socketEventsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { callRecord, type CallMessage, type CallRecord } from '../../../domain/messaging/call-record.ts';
import { callStatusRoomOf, signalEvents, type CallSignal } from '../../../domain/messaging/call-signals.ts';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import type { GroupCallInvitation } from '../../../domain/social/groups/group-member.ts';
import { LocalStorageUtils, stored } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { WindowTitle } from '../navigation/window-title.ts';
import { Collections } from '../rest/collections.ts';
import { session } from '../session/session.ts';
import { SocketService } from '../sockets/socket-service.ts';
import { AudioService } from './audio-service.ts';
import { callTokenExpiry } from './call-token-expiry.ts';

const ENDS_RINGING: readonly (string | undefined)[] = [
  callConstantsEnum.CALL_ANSWERED,
  callConstantsEnum.CALL_CANCELLED,
];

/** The general settings about calls, each with the key under which the call page finds it. */
const CALL_SETTINGS = {
  jitsi_service: storageKeysEnum.JITSI_SERVICE,
  jaas_service: storageKeysEnum.JAAS_SERVICE,
  jitsi_domain_url: storageKeysEnum.JITSI_DOMAIN,
  jaas_app_key: storageKeysEnum.JAAS_APP_KEY,
  cool_of_period_in_hours: storageKeysEnum.COOL_OF_PERIOD_IN_HOURS,
} as const;

interface StatusMessage {
  msg?: { user_profile_id?: number; status?: string };
}

/** Handles incoming calls and the call token. */
@Injectable({ providedIn: 'root' })
export class CallService {
  readonly #sockets = inject(SocketService);
  readonly #title = inject(WindowTitle);
  readonly #audio = inject(AudioService);
  readonly #dialog = inject(MatDialog);
  readonly #router = inject(Router);
  readonly #translate = inject(TranslateService);
  readonly #logger = inject(LoggerService);
  readonly #records = inject(Collections).of(callRecord);
  readonly #accounts = inject(Collections).of(userAccount);

  /** How long an incoming call waits for an answer. */
  readonly ANSWER_POPUP_TIMEOUT = 30_000;
  alert: MatDialogRef<unknown, boolean> | undefined;
  alertTimeout: ReturnType<typeof setTimeout> | undefined;
  audioplaying = true;
  callStatusSub: Subscription[] = [];
  userData: CallSignal | undefined;
  readonly missedCallCount = new Subject<string>();
  /** Whom the call page is to ring. */
  callee: { readonly userProfileId: number; readonly name: string } | undefined;
  /** Whom the call page rings in place of one callee. */
  groupInvitation: GroupCallInvitation | undefined;
  #joined?: string;
  #callRoom?: Subscription;
  #ringing?: CallSignal;

  constructor() {
    this.#audio.preload(callConstantsEnum.CALL_SWITCH, 'assets/audio/iphone_message_tone.mp3');
  }

  subscribeForAudioVideoCall(userProfileId: number | string): Subscription {
    this.unSubscribeForSocketCall();
    this.#sockets.init();
    this.#callRoom = this.#sockets.subscribeForAudioVideoCall(userProfileId).subscribe(({ msg }) => {
      const { room, user, group, groupId, usernames, status } = msg.data;
      if (!room || status) {
        // The end of another call leaves this one ringing.
        if (!room || !this.#ringing || this.#ringing.room === room) this.#stopRinging();
        return;
      }
      void this.alertCall(room, user, group, groupId, usernames);
      this.#endStatusWatch();
      this.callStatusSub = [this.showOrHideCallAlert(room)];
    });
    // Joining again brings the ring that began while there was no connection.
    this.#callRoom.add(
      this.#sockets.connected.subscribe(() => this.#sockets.subscribeForAudioVideoCall(userProfileId)),
    );
    return this.#callRoom;
  }

  /** Marks that no call is ringing. */
  unSubscribeForSocketCall(): void {
    this.#callRoom?.unsubscribe();
    this.#endStatusWatch();
    if (this.#ringing) this.#stopRinging();
  }

  /** Ends the ringing when the call was taken on another device of the same person. */
  showOrHideCallAlert(room: string): Subscription {
    const self = session.me;
    return this.#sockets.subscribeEvent<StatusMessage>(callStatusRoomOf(self, room)).subscribe(({ msg }) => {
      if (Number(msg?.user_profile_id) === self && ENDS_RINGING.includes(msg?.status)) this.#stopRinging();
    });
  }

  async alertCall(
    room: string,
    user: CallSignal['user'],
    group?: CallSignal['group'],
    groupId?: CallSignal['groupId'],
    usernames?: string,
  ): Promise<void> {
    if (this.#joined === room) return this.#tellOwnDevices(room);
    if (this.#ringing?.room === room) return;
    if (this.#ringing) this.#leaveUnanswered(this.#ringing);
    const call: CallSignal = { room, user, group, groupId, usernames, status: '' };
    this.#ringing = this.userData = call;
    this.alertTimeout = setTimeout(() => this.#leaveUnanswered(call), this.ANSWER_POPUP_TIMEOUT);
    this.#audio.play(callConstantsEnum.CALL_SWITCH);
    this.audioplaying = true;

    const { callerName, IncomingCallComponent } = await import('./incoming-call.component.ts');
    if (this.#ringing !== call) return;
    this.#title.announce(`${callerName(call)} - ${this.#translate.instant('CALL.INCOMING_CALL')}`);
    this.alert = this.#dialog.open<unknown, CallSignal, boolean>(IncomingCallComponent, {
      data: call,
      role: 'alertdialog',
      // Focus the dialog, not a button: someone who is typing must not answer or decline by accident.
      autoFocus: 'dialog',
      disableClose: true,
      width: '360px',
      maxWidth: '92vw',
    });
    const answered = await firstValueFrom(this.alert.afterClosed());
    if (this.#ringing !== call || answered === undefined) return;
    this.#stopRinging();
    if (answered) this.#answer(call);
    else this.#decline(call);
  }

  /** This window is in the call. Two people who ring each other at once have both answered by that. */
  join(room: string): void {
    this.#joined = room;
    if (this.#ringing?.room !== room) return;
    this.#stopRinging();
    this.#tellOwnDevices(room);
  }
  leave(): void {
    this.#joined = undefined;
  }

  /** Records a call that was not taken, and tells the caller unless that has happened already. */
  async callrecordsapicalls(room: string, user: CallSignal['user']): Promise<void> {
    const call = this.userData;
    if (call?.status !== callConstantsEnum.CALL_CANCELLED) {
      this.#tellCaller({ ...call, room, status: callConstantsEnum.NOT_AVAILABLE_FOR_CALL });
      if (call) call.status = callConstantsEnum.NOT_AVAILABLE_FOR_CALL;
      this.#noteStatus(room, callConstantsEnum.STATUS_NOT_AVAILABLE);
    }
    try {
      await this.createVoipCall({
        Name: callConstantsEnum.PAGE_USER,
        Id: [session.me],
        roomnumber: room,
        enterprise: session.enterprise,
        status: callConstantsEnum.STATUS_NOT_AVAILABLE,
        intiated_user: `${user?.l_name ?? ''} ${user?.f_name ?? ''}`,
      });
    } catch (error) {
      this.#logger.setLoggerError('CallService', 'callrecordsapicalls', error);
    }
    this.missedCallCount.next('missed_calls_count');
  }

  createVoipCall(call: CallMessage): Promise<CallRecord> {
    return this.#records.run('start', call);
  }
  CallStatusUpdate(change: { room: string; status: string }): Promise<CallRecord> {
    return this.#records.run('status', change);
  }

  /** Keeps whom to call for the call page, which opens next. */
  setUserDataForAudioVideoCall(userProfileId: number | string, _group: boolean, _invite: boolean, name: string): void {
    this.callee = { userProfileId: Number(userProfileId), name };
    this.groupInvitation = undefined;
  }
  setGroupCallInvitation(invitation: GroupCallInvitation): void {
    this.callee = undefined;
    this.groupInvitation = invitation;
  }

  /** The server issues the token for the signed-in user and ignores the id. */
  async generateJWTtoken(_userProfileId: number | string): Promise<string> {
    return (await this.#accounts.run<{ token: string }>('CallToken')).token;
  }

  storeCallToken(token: string): void {
    LocalStorageUtils.storeValue(storageKeysEnum.CALL_TOKEN, token);
    const expiry = callTokenExpiry(new Date(), stored(storageKeysEnum.COOL_OF_PERIOD_IN_HOURS));
    LocalStorageUtils.storeValue(storageKeysEnum.CALL_DATA_TIME, expiry);
  }

  setJassCallDetails(reply: { readonly body: LoginReplyBody | null }): void {
    try {
      this.storeCallToken(reply.body!.callToken);
      const settings = reply.body!.user?.generalsettings?.configoption_json;
      const general = settings?.['generalConfigOptions'] as Record<string, unknown> | undefined;
      if (!general) return;
      // A new cool-off period counts from the next token on.
      for (const [field, key] of Object.entries(CALL_SETTINGS)) LocalStorageUtils.storeValue(key, general[field]);
    } catch (error) {
      this.#logger.setLoggerError('CallService', 'setJassCallDetails', error);
    }
  }

  #answer({ room }: CallSignal): void {
    this.#tellOwnDevices(room);
    void this.#router.navigate(['/call', room]);
  }

  /** They stop ringing. */
  #tellOwnDevices(room: string): void {
    this.#sockets.emitEvent(signalEvents.CALL_STATUS, { msg: { room, status: callConstantsEnum.CALL_ANSWERED } });
  }

  #decline(call: CallSignal): void {
    call.status = callConstantsEnum.CALL_CANCELLED;
    this.#sockets.emitEvent(signalEvents.CALL_STATUS, { msg: { room: call.room, status: call.status } });
    this.#tellCaller(call);
    this.#noteStatus(call.room, callConstantsEnum.STATUS_REJECTED);
    void this.callrecordsapicalls(call.room, call.user);
  }

  #leaveUnanswered(call: CallSignal): void {
    this.#stopRinging();
    void this.callrecordsapicalls(call.room, call.user);
  }

  #tellCaller(call: CallSignal): void {
    this.#sockets.emitEvent(socketEventsEnum.USER_CALLER_TUNE, call.room);
    this.#sockets.emitEvent(signalEvents.CALLER_TUNE, { msg: { ...call } });
  }

  #noteStatus(room: string, status: string): void {
    this.CallStatusUpdate({ room, status }).catch((error: unknown) =>
      this.#logger.setLoggerError('CallService', 'CallStatusUpdate', error),
    );
  }

  #stopRinging(): void {
    this.#title.announce();
    this.#audio.stop(callConstantsEnum.CALL_SWITCH);
    clearTimeout(this.alertTimeout);
    this.audioplaying = false;
    this.#ringing = undefined;
    this.alert?.close();
    this.alert = undefined;
  }

  #endStatusWatch(): void {
    for (const watch of this.callStatusSub) watch.unsubscribe();
    this.callStatusSub = [];
  }
}
