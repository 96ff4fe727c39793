/*
 * Runs a single call: it asks for admission to the room, picks what carries sound and picture,
 * rings people, watches who answers and ends the call. start does the opening steps in a fixed
 * order; after that, room news, caller signals and timers update the signals that the page reads.
 * hangUp, #fail and ngOnDestroy all end in #stop, which sets #isOver, and start and invite check
 * that flag after waiting, because the call may have ended meanwhile. hangUp reports and navigates
 * away, while #fail stays on the page with a text.
 */
import { Location } from '@angular/common';
import { computed, inject, Injectable, signal, type OnDestroy } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import { callConstantsEnum } from '../../../domain/constants/calls.ts';
import { socketEventsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { CallGroup, CallPerson, CallRecord, ParticipantUpdate } from '../../../domain/messaging/call-record.ts';
import { idOf, roomNameFrom, roomNameOf } from '../../../domain/messaging/call-rules.ts';
import { signalEvents, type CallSignal } from '../../../domain/messaging/call-signals.ts';
import type { Admission } from '../../../domain/messaging/conference.ts';
import { fullName } from '../../../domain/records/person.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { AudioService } from '../../core/calls/audio-service.ts';
import { CallService } from '../../core/calls/call-service.ts';
import { CallrecordService } from '../../core/calls/callrecord-service.ts';
import { storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Platform } from '../../core/platform/platform.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { session } from '../../core/session/session.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { callAddress, CallRinger } from './call-ringer.ts';
import { CallRoom } from './conference/call-room.ts';
import type { Conference, ParticipantInfo } from './conference/conference.ts';
import { MeshConference } from './conference/mesh-conference.ts';
import { ServiceConference } from './conference/service-conference.ts';

const { BEEP_SOUND, CALL_SWITCH, STATUS_JOINED, STATUS_LEFT } = callConstantsEnum;
/**
 * Counts random bytes, not characters: 12 bytes give 96 random bits to make the name from.
 */
const ROOM_NAME_LENGTH = 12;
const BANNER_DELAY_MS = 5000;
const JOIN_TIMEOUT_MS = 20_000;
/** Longer than the callee's alert, so that a late answer still finds the caller there. */
const RING_TIMEOUT_MS = 35_000;

/** One call, from ringing to hanging up. */
@Injectable()
export class CallState implements OnDestroy {
  readonly #calls = inject(CallService);
  readonly #records = inject(CallrecordService);
  readonly #ringer = inject(CallRinger);
  readonly #sockets = inject(SocketService);
  readonly #audio = inject(AudioService);
  readonly #notices = inject(UiUtilsService);
  readonly #texts = inject(TranslateService);
  readonly #router = inject(Router);
  readonly #location = inject(Location);
  readonly #platform = inject(Platform);
  readonly #logger = inject(LoggerService);
  readonly room = inject(CallRoom);

  /**
   * Falsy for a new call. Only then is a name made up, the hand-over used and a call record
   * requested.
   */
  readonly #named = roomNameOf(inject(ActivatedRoute).snapshot.paramMap.get('name'));
  readonly #user = session.user;
  readonly #statuses = storedObject<LookupRef[]>(storageKeysEnum.USER_CALL_STATUSES) ?? [];
  /**
   * The order of the spread matters: the empty names are only a fallback for the user's own, while
   * _id replaces whatever the user object holds.
   */
  readonly me: CallPerson = {
    f_name: '',
    l_name: '',
    ...this.#user,
    _id: session.me,
  };

  readonly admission = signal<Admission | undefined>(undefined);
  readonly group = signal<CallGroup | undefined>(undefined);
  readonly mesh = signal<MeshConference | undefined>(undefined);
  /** Those who have been rung and have not answered yet. */
  readonly awaited = signal<readonly CallPerson[]>([]);
  /** When the user first had company. */
  readonly answeredAt = signal<string | undefined>(undefined);
  readonly hasEntered = signal(false);
  /** The text that says why there is no call. */
  readonly failure = signal('');
  /**
   * Stays true after hangUp, which sets no failure, so it is not the opposite of isOver.
   */
  readonly isRunning = computed(() => !!this.admission() && !this.failure());

  readonly #listening = new Subscription();
  readonly #timers = new Set<ReturnType<typeof setTimeout>>();
  readonly #callLog: ParticipantUpdate;
  #conference?: Conference;
  /**
   * The list as of the last join or leave, kept so that the name of somebody who has just gone can
   * still be found.
   */
  #participantsInfo: ParticipantInfo[] = [];
  /**
   * Grows with everybody who is awaited and never shrinks, so the cancel signal also goes to those
   * who have answered or declined.
   */
  #callees: readonly CallPerson[] = [];
  #needsRecord = !this.#named;
  #isOver = false;

  constructor() {
    this.room.name = this.#named || roomNameFrom(crypto.getRandomValues(new Uint8Array(ROOM_NAME_LENGTH)));
    this.#callLog = { room: this.room.name, participants: [{ user_profile_id: this.me._id }] };
    this.#sockets.init();
    this.#calls.join(this.room.name);
    this.#audio.preload(CALL_SWITCH, 'assets/audio/iphone_message_tone.mp3');
    this.#audio.preload(BEEP_SOUND, 'assets/audio/beep_sound.mp3');
  }

  async start(container: HTMLElement): Promise<void> {
    // Taken before the first wait, so the hand-over is used up even if admission fails.
    const { callees, group } = this.#takeHandOver();
    try {
      const admission = await this.#records.admit(this.room.name);
      if (this.#isOver) return;
      this.admission.set(admission);
      this.group.set(group ?? admission.group);
      // From now on a reload leads back into this room.
      if (!this.#named) this.#location.replaceState(callAddress(this.room.name));
      // Must come before room.enter(): the room's news is not replayed, so a refusal or an entry
      // that came earlier would be lost.
      this.#listen();
      this.#conference = this.#conferenceFor(admission);
      await this.#conference.start(container, {
        participantJoined: (id) => this.#participantJoined(id),
        participantLeft: (id) => this.#participantLeft(id),
        left: () => this.hangUp(),
      });
      if (this.#isOver) return;
      this.room.enter();
      // Entering is confirmed by news from the server, which sets hasEntered. Without it the call
      // fails after 20 seconds.
      this.#after(JOIN_TIMEOUT_MS, () => this.hasEntered() || this.#fail('CALL.UNREACHABLE'));
      // These people are ringing already and are only awaited here. Those from the hand-over still
      // have to be rung, which invite does.
      this.#await(this.#ringer.takeRung(this.room.name));
      await this.invite(callees);
    } catch (error) {
      this.#log('start', error);
      // Failures of the conference end up here too, not only those of the admission request.
      this.#fail(parseApiError(error).status === 403 ? 'CALL.NOT_ADMITTED' : 'CALL.UNREACHABLE');
    }
  }

  /** The record comes first, so that an answer finds it. */
  async invite(people: readonly CallPerson[]): Promise<void> {
    if (!people.length) return;
    // Waiting starts before the request, so that the page shows people as ringing at once. Those
    // who turn out not to be called are taken off again below.
    this.#await(people);
    const group = this.group();
    const ids = people.map(({ _id }) => _id);
    const name = group ? callConstantsEnum.PAGE_GROUP : callConstantsEnum.PAGE_USER;
    const call = await this.callNotificationCreate(ids, name, group);
    // Going to the other room returns early, so nobody is rung into this one.
    if (call && call.room !== this.room.name && !this.#isOver)
      return void (await this.#router.navigateByUrl(callAddress(call.room), { replaceUrl: true }));
    // Who can't be rung isn't among the participants.
    const called = call?.participants.map(idOf) ?? ids;
    // With 7 and 8 invited and only 7 in the record, 8 is no longer awaited and only 7 is rung.
    // Without a record, because none was needed or the request failed, all the invited count as
    // called.
    this.#stopAwaiting(ids.filter((id) => !called.includes(id)));
    const rung = people.filter(({ _id }) => called.includes(_id));
    // If the call ended during the request, the record may be newer than the report sent by
    // hangUp, so LEFT is reported again instead of ringing.
    if (!this.#isOver) this.#ringer.ring(this.room.name, rung, group);
    else this.reportLeft();
  }

  /** The record of another room when the only callee is calling this person right now. */
  async callNotificationCreate(
    Id: readonly number[],
    Name: 'Group' | 'User',
    group?: CallGroup,
  ): Promise<CallRecord | undefined> {
    if (!this.#needsRecord) return undefined;
    // Cleared before the request, so a call asks for a record once at most. Later invitations only
    // ring, and a failed request is not repeated.
    this.#needsRecord = false;
    const enterprise = session.enterprise;
    return this.#calls
      .createVoipCall({ Name, Id, group, roomnumber: this.room.name, enterprise })
      .catch((error: unknown) => {
        this.#log('callNotificationCreate', error);
        if (parseApiError(error).status === 403) this.#fail('CALL.NOT_ADMITTED');
        return undefined;
      });
  }

  /** The user has left the conference. `notice` says why, when it was not by choice. */
  hangUp(notice?: string): void {
    if (this.#isOver) return;
    // The count includes the user, so 1 means that the last person is leaving. It has to be read
    // before #stop disposes of the conference.
    if (this.#conference?.numberOfParticipants() === 1) this.#callLog.conference_left = STATUS_LEFT;
    this.#notices.dismissToastMessage();
    this.calldestory();
    // The call logs open with this call's outcome.
    const reported = this.reportLeft();
    this.#stop();
    const next = this.#platform.is('ios') ? '/callredirect/callredirect' : '/callrecords/list';
    // Waits for the report, but for one second at most, so a slow server can't hold the user here.
    // #report catches its own request errors, so a failed one doesn't block the navigation. The
    // notice comes after it because ngOnDestroy dismisses messages and would take an earlier one
    // away.
    void Promise.race([reported, new Promise((resolve) => setTimeout(resolve, 1000))])
      .then(() => this.#router.navigateByUrl(next, { replaceUrl: true }))
      .then(() => notice && this.#notices.displayCallOrangeMessage(notice));
  }

  calldestory(): void {
    this.#ringer.cancel(this.room.name, this.#callees);
  }

  reportLeft(): Promise<void> {
    return this.#report(STATUS_LEFT);
  }

  get isOver(): boolean {
    return this.#isOver;
  }

  /**
   * Runs after hangUp has navigated as well as when the page is left in another way. In the first
   * case the second #stop only repeats calls.leave().
   */
  ngOnDestroy(): void {
    this.#stop();
    this.#sockets.emitEvent(socketEventsEnum.USER_CALLER_TUNE, this.room.name);
    this.#sockets.emitEvent(signalEvents.CALLER_TUNE, {
      msg: { user: this.#user, user_profile_id: this.me._id, status: callConstantsEnum.CALL_LEFT, group: '' },
    });
    this.#notices.dismissToastMessage();
  }

  /** The hand-over is used once: coming back to the page must not ring anybody again. */
  #takeHandOver(): { callees: readonly CallPerson[]; group?: CallGroup } {
    const { callee, groupInvitation } = this.#calls;
    // Both fields are cleared even when the address names a room and the hand-over is ignored, so
    // nothing is left for a later call.
    this.#calls.callee = this.#calls.groupInvitation = undefined;
    if (this.#named) return { callees: [] };
    if (groupInvitation)
      return {
        group: groupInvitation.group,
        callees: groupInvitation.user_profile.map((one) => ({ ...one, _id: one.user_profile_id })),
      };
    if (!callee) return { callees: [] };
    // Some pages write a name as "Last, First".
    const [f_name = '', l_name = ''] = callee.name.split(', ', 2).toReversed();
    // 'Last, First' is split and reversed into f_name 'First' and l_name 'Last'. A name without ',
    // ' goes into f_name whole and leaves l_name empty.
    return { callees: [{ _id: callee.userProfileId, f_name, l_name }] };
  }

  /**
   * Without a service the devices connect through a mesh, and only then does the mesh signal get a
   * value.
   */
  #conferenceFor({ service, iceServers }: Admission): Conference {
    if (service?.token) this.#calls.storeCallToken(service.token);
    if (service) return new ServiceConference(service, fullName(this.me));
    const mesh = new MeshConference(this.room, iceServers, (error) => this.#log('connect', error));
    this.mesh.set(mesh);
    // Not awaited, so the conference starts while the microphone and camera are still opening.
    void mesh.media.open().then(() => {
      if (!mesh.media.tracks().audio && !this.#isOver) this.#notices.displayWarningMessage('CALL.NO_MICROPHONE');
    });
    return mesh;
  }

  #listen(): void {
    this.#listening.add(
      this.room.news.subscribe(({ kind }) => {
        if (kind === 'refused') return this.#fail('CALL.NOT_ADMITTED');
        if (kind === 'moved') return this.#fail('CALL.MOVED');
        if (kind !== 'entered' && kind !== 'joined') return;
        this.hasEntered.set(true);
        // The room updates its peers before it passes the news on, so this list already includes
        // the newcomer.
        const present = this.room.peers().map((peer) => peer.user_profile_id._id);
        // Keeps the first moment: somebody who leaves and comes back doesn't restart the clock. It
        // is set before #stopAwaiting, which reads it to decide whether the beep ends.
        if (present.length) this.answeredAt.update((since) => since ?? new Date().toISOString());
        this.#stopAwaiting(present);
      }),
    );
    this.#listening.add(
      this.#sockets.subscribeEvent<{ msg: CallSignal }>(signalEvents.CALLER_TUNE).subscribe(({ msg }) => {
        if (msg.room !== this.room.name || !msg.user || msg.status === callConstantsEnum.CALL_LEFT) return;
        // A status other than a cancellation counts as no answer. Signals from people who aren't
        // awaited have no effect, as #giveUp filters them out.
        this.#giveUp([msg.user], msg.status === callConstantsEnum.CALL_CANCELLED ? 'CALL.DECLINED' : 'CALL.NO_ANSWER');
      }),
    );
  }

  #await(people: readonly CallPerson[]): void {
    if (!people.length) return;
    this.#callees = [...this.#callees, ...people];
    this.awaited.update((awaited) => [...awaited, ...people]);
    if (!this.answeredAt()) this.#audio.play(BEEP_SOUND);
    // By identity: somebody who has been rung again since then has a timer of their own.
    this.#after(RING_TIMEOUT_MS, () =>
      this.#giveUp(
        this.awaited().filter((one) => people.includes(one)),
        'CALL.NO_ANSWER',
      ),
    );
  }

  #stopAwaiting(ids: readonly number[]): void {
    this.awaited.update((awaited) => awaited.filter(({ _id }) => !ids.includes(_id)));
    // One answer silences the beep even while others are still being rung.
    if (this.answeredAt() || !this.awaited().length) this.#audio.stop(BEEP_SOUND);
  }

  /** A call that nobody takes ends by itself. */
  #giveUp(people: readonly CallPerson[], text: string): void {
    const ids = people.map(({ _id }) => _id).filter((id) => this.awaited().some(({ _id }) => _id === id));
    if (!ids.length) return;
    this.#stopAwaiting(ids);
    const notice = this.#texts.instant(text, { name: people.map(fullName).join(', ') }) as string;
    // With 7 and 8 ringing, 7 declining only shows a message, because 8 is still awaited. If 8
    // doesn't answer either, nobody is left and the call hangs up with the notice. Once anybody
    // has answered, the call is never ended from here.
    if (this.answeredAt() || this.awaited().length) this.#notices.displayCallOrangeMessage(notice);
    else this.hangUp(notice);
  }

  #participantJoined(participant_id: string): void {
    // The conference is set by now, because start assigns it before handing over these callbacks.
    this.#participantsInfo = this.#conference!.participantsInfo();
    this.#callLog.participants = [{ user_profile_id: this.me._id, participant_id }];
    void this.#report(STATUS_JOINED);
  }

  #participantLeft(id: string): void {
    // The name has to come from the old list, before the next line replaces it.
    const name = this.#participantsInfo.find(({ participantId }) => participantId === id)?.displayName;
    this.#participantsInfo = this.#conference!.participantsInfo();
    if (name === undefined) return;
    // Compares names, not ids, so somebody who is back within five seconds under a new id causes
    // no message.
    this.#after(BANNER_DELAY_MS, () => {
      const isBack = this.#participantsInfo.some(({ displayName }) => displayName === name);
      if (!isBack) this.#notices.displayCallOrangeMessage(`${name} Disconnected`);
    });
  }

  async #report(status: 'JOINED' | 'LEFT'): Promise<void> {
    const participant_status = this.#statuses.find(({ lookup_name }) => lookup_name === status);
    // Nothing is sent before admission, or when the stored call statuses lack this one.
    if (!participant_status || !this.admission()) return;
    await this.#records
      .updateParticipant({ ...this.#callLog, participant_status, status })
      .catch((error: unknown) => this.#log('updateParticipant', error));
  }

  /**
   * Since #stop marks the call as over, a later hangUp returns at once and doesn't navigate.
   */
  #fail(text: string): void {
    this.#stop();
    this.failure.set(text);
  }

  #stop(): void {
    this.#calls.leave();
    if (this.#isOver) return;
    // Set before the conference is disposed of, so that a `left` callback during disposal finds
    // the call over and does nothing.
    this.#isOver = true;
    this.#timers.forEach(clearTimeout);
    this.#listening.unsubscribe();
    // The sounds share one player: stopping ours must not silence another call's ring.
    if (!this.#calls.alert) this.#audio.stop(BEEP_SOUND);
    this.#conference?.dispose();
    this.room.leave();
  }

  /**
   * Keeps the timer where #stop can clear it. Timers that have fired stay in the set, and clearing
   * those does nothing.
   */
  #after(delay: number, step: () => unknown): void {
    this.#timers.add(setTimeout(step, delay));
  }

  #log(operation: string, error: unknown): void {
    this.#logger.setLoggerError('CallState', operation, error);
  }
}
