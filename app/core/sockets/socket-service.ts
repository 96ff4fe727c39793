import { inject, Injectable } from '@angular/core';
import { defer, filter, merge, Subject, type Observable } from 'rxjs';
import type { Socket } from 'socket.io-client';
import { ACCESS_CHANGED, socketEventsEnum } from '../../../domain/constants/channels.ts';
import { AUDIO_VIDEO_CALL, callRoomOf, signalEvents, type CallSignal } from '../../../domain/messaging/call-signals.ts';
import { ConnectionService } from '../connection.ts';
import { appConfig } from '../environment.ts';
import { LoggerService } from '../logger.ts';
import { session } from '../session/session.ts';

/**
 * The app's socket connection. Events sent while disconnected are dropped; listeners added before connecting are kept.
 */
@Injectable({ providedIn: 'root' })
export class SocketService {
  readonly #logger = inject(LoggerService);
  readonly AUDIO_VIDEO_CALL = AUDIO_VIDEO_CALL;
  userToken = session.token ?? '';
  readonly #streams = new Map<string, Subject<unknown>>();
  /** Emits each time that the connection is made: whatever was sent meanwhile is lost. */
  readonly connected = new Subject<void>();
  /** Emits when the person may open less than before, or more: a group has let them in, or go. */
  readonly accessChanged = new Subject<void>();
  /** Emits when what could not be read may be read again: this connection outlasts short interruptions unnoticed. */
  readonly restored = merge(
    this.connected,
    this.accessChanged,
    inject(ConnectionService).monitor().pipe(filter(Boolean)),
  );
  #connection?: Promise<Socket | undefined>;

  constructor() {
    this.init();
  }

  /** Opens the connection unless there is one; it keeps the token that it was opened with. */
  init(): void {
    this.userToken ||= session.token ?? '';
    if (!this.userToken || this.#connection) return;
    const opening = this.#open(this.userToken).catch((error: unknown) => {
      this.#logger.setLoggerError('SocketService', 'init', error);
      if (this.#connection === opening) this.#connection = undefined;
      return undefined;
    });
    this.#connection = opening;
  }

  /** Closes the connection for good: `init` opens no other one. */
  destroy(): void {
    void this.#connection?.then((socket) => socket?.close());
  }

  /** Drops the connection, so that the next `init` connects with the current token. */
  reset(): void {
    this.destroy();
    this.#connection = undefined;
    this.userToken = '';
    for (const event of this.#streams.keys()) this.unSubscribeEvent(event);
  }

  emitEvent(event: string, payload: unknown): void {
    void this.#connection?.then((socket) => socket?.emit(event, payload));
  }

  subscribeEvent<T = unknown>(event: string): Observable<T> {
    return defer(() => {
      const stream = this.#streams.get(event) ?? new Subject();
      this.#streams.set(event, stream);
      return stream as Subject<T>;
    });
  }

  /** Removes all listeners of the event. */
  unSubscribeEvent(event: string): void {
    this.#streams.get(event)?.complete();
    this.#streams.delete(event);
  }

  /** Joins a call room: one's own to receive calls, another person's to address the next signals. */
  subscribeForAudioVideoCall(profileId: number | string, _unused?: unknown): Observable<{ msg: { data: CallSignal } }> {
    const room = callRoomOf(profileId);
    this.emitEvent(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, room);
    return this.subscribeEvent(room);
  }
  emitForAudioVideoCall(signal: CallSignal, _unused?: unknown): void {
    this.emitEvent(signalEvents.CALL_SIGNAL, { data: signal });
  }

  subscribeChatSummary<T = unknown>(room: string): Observable<T> {
    return this.subscribeEvent(room);
  }
  subscribeForPostsList<T = unknown>(room: string): Observable<T> {
    return this.subscribeEvent(room);
  }

  /** The socket client is loaded lazily. */
  async #open(token: string): Promise<Socket> {
    const { io } = await import('socket.io-client');
    const socket = io(appConfig.socketUrl, { query: { token } });
    socket.onAny((event: string, payload: unknown) => this.#streams.get(event)?.next(payload));
    socket.on('connect', () => this.connected.next());
    socket.on(ACCESS_CHANGED, () => this.accessChanged.next());
    return socket;
  }
}
