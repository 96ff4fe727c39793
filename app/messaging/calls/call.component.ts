/*
 * Presents a call and turns the user's actions into steps of CallState. After the first render it
 * asks for media permissions and then starts the call in the container element. The title, status,
 * tile count and elapsed time are computed from the call's signals, so they follow peers and
 * awaited people without further code here. Inviting, listing people and closing the window use
 * the same state.
 */
import { afterNextRender, Component, computed, type ElementRef, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { interval, map } from 'rxjs';
import { callConstantsEnum } from '../../../domain/constants/calls.ts';
import type { CallPerson } from '../../../domain/messaging/call-record.ts';
import { callDuration } from '../../../domain/messaging/call-rules.ts';
import { fullName } from '../../../domain/records/person.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { MediaPermissions } from '../../core/platform/media-permissions.ts';
import { Platform } from '../../core/platform/platform.ts';
import { session } from '../../core/session/session.ts';
import { ActivePeopleListComponent, type ActivePeopleData } from './active-people-list.component.ts';
import { CallParticipantPickerComponent, type PickerData } from './call-participant-picker.component.ts';
import { CallState } from './call-state.ts';
import { CallTileComponent } from './call-tile.component.ts';
import { CallRoom } from './conference/call-room.ts';
import type { MediaKind } from './conference/own-media.ts';

/**
 * The Record type demands an entry for each connection state. An empty string means that the tile
 * needs no note.
 */
const LINK_NOTES: Readonly<Record<RTCPeerConnectionState, string>> = {
  new: 'CALL.CONNECTING',
  connecting: 'CALL.CONNECTING',
  connected: '',
  disconnected: 'CALL.RECONNECTING',
  failed: 'CALL.NO_CONNECTION',
  closed: '',
};

/**
 * Providing both here gives each call page its own room and state, and destroys them with the
 * page, which leaves the room.
 */
@Component({
  selector: 'app-call',
  imports: [CallTileComponent, MatButtonModule, RouterLink, TranslatePipe],
  providers: [CallRoom, CallState],
  templateUrl: './call.component.html',
  styleUrl: './call.component.scss',
  host: { role: 'main', '(window:beforeunload)': 'unloadHandler($event)' },
})
export class CallComponent {
  protected readonly call = inject(CallState);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(UiUtilsService);
  readonly #permissions = inject(MediaPermissions);
  readonly #platform = inject(Platform);
  readonly #texts = inject(TranslateService);
  readonly #logger = inject(LoggerService);
  readonly #now = toSignal(interval(1000).pipe(map(() => new Date())), { initialValue: new Date() });
  private readonly container = viewChild.required<ElementRef<HTMLElement>>('conference');

  protected readonly fullName = fullName;
  protected readonly linkNotes = LINK_NOTES;
  /**
   * Peers are devices, so one person with two devices appears twice. With one more person still
   * ringing, that makes three tiles but two names in the title, where the Set drops the repeated
   * name.
   */
  readonly #others = computed(() => [
    ...this.call.room.peers().map((peer) => peer.user_profile_id),
    ...this.call.awaited(),
  ]);
  protected readonly title = computed(
    () => this.call.group()?.group_name ?? [...new Set(this.#others().map(fullName))].join(', '),
  );
  protected readonly tileCount = computed(() => this.#others().length);
  /**
   * The order of the checks decides: with one person present and another ringing the status is
   * empty, as ringing counts only while nobody is there.
   */
  protected readonly status = computed(() => {
    if (!this.call.hasEntered()) return 'CALL.CONNECTING';
    if (this.call.room.peers().length) return '';
    if (this.call.awaited().length) return 'CALL.RINGING';
    return this.call.answeredAt() ? 'CALL.OTHERS_LEFT' : 'CALL.ALONE';
  });
  protected readonly elapsed = computed(() => {
    const since = this.call.answeredAt();
    // Before the first answer `since` is undefined and the clock isn't read, so the ticks cause no
    // recalculation until then.
    return since && callDuration(since, undefined, this.#now());
  });

  constructor() {
    // The container that start needs exists only once the view has been rendered.
    afterNextRender(async () => {
      await this.checkPermissions();
      await this.call.start(this.container().nativeElement);
    });
  }

  async checkPermissions(): Promise<void> {
    // A failed permission request is only logged, so the call can still start and the user can
    // take part by listening.
    await this.#permissions
      .request()
      .catch((error: unknown) => this.#logger.setLoggerError('CallComponent', 'checkPermissions', error));
    if (this.#platform.isHandheld() && !(await this.#permissions.canCapture()))
      alert(this.#texts.instant('CALL.VALID_NOT_SUPPORTED_BROWSER'));
  }

  protected async toggle(kind: MediaKind): Promise<void> {
    // Needs a mesh: when a service carries the call, call.mesh() stays undefined.
    if (!(await this.call.mesh()!.media.toggle(kind)))
      this.#notices.displayWarningMessage(kind === 'audio' ? 'CALL.NO_MICROPHONE' : 'CALL.NO_CAMERA');
  }

  protected listActivePeople(): void {
    // `changes` gets the signal itself, not its present value, so the open list can follow people
    // coming and going.
    const data: ActivePeopleData = {
      roomnumber: this.call.room.name,
      enterprise_id: session.selectedEnterpriseId,
      pageName: callConstantsEnum.PAGE_VOIP_CALL,
      changes: this.call.room.peers,
    };
    void this.#dialogs.open(ActivePeopleListComponent, {
      data,
      panelClass: 'active-people-list',
      width: '340px',
      position: { top: '64px', right: '12px' },
    });
  }

  protected async inviteMorePeople(): Promise<void> {
    // Includes the user and those still ringing. The Set keeps one id for a person with several
    // devices.
    const present = [...new Set([this.call.me, ...this.#others()].map(({ _id }) => _id))];
    const data: PickerData = { present, most: this.call.admission()!.mostParticipants };
    const chosen = await this.#dialogs.open<CallPerson[]>(CallParticipantPickerComponent, { data, width: '420px' });
    // The call may end while the picker is open, so this is checked again before anybody is rung.
    if (chosen && !this.call.isOver) await this.call.invite(chosen);
  }

  /** If the user stays after all, the server sees them in the room and corrects the record. */
  protected unloadHandler(event: BeforeUnloadEvent): void {
    if (this.call.isOver) return;
    void this.call.reportLeft();
    // Makes the browser ask whether to leave. The report has been started by then, because the
    // page may be gone right after the answer.
    event.preventDefault();
  }
}
