/*
 * Sends call signals over the socket and remembers for a moment who was rung before the call page
 * opened. Ringing and cancelling share one private sender, which emits once for each callee.
 * Calling back rings first, stores the callees and then navigates, so that the page can claim them
 * with takeRung and wait for them without ringing again.
 */
import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import type { CallGroup, CallPerson, CallRecord } from '../../../domain/messaging/call-record.ts';
import { calleeNames, othersToRing } from '../../../domain/messaging/call-rules.ts';
import { CANCELLED_BY_CALLER, type CallSignal } from '../../../domain/messaging/call-signals.ts';
import { session } from '../../core/session/session.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';

/**
 * Encoding keeps any room name within one path segment: 'a/b' becomes /call/a%2Fb.
 */
export const callAddress = (room: string) => `/call/${encodeURIComponent(room)}`;

/** Makes other people's devices ring, and stop. */
@Injectable({ providedIn: 'root' })
export class CallRinger {
  readonly #sockets = inject(SocketService);
  readonly #router = inject(Router);
  /**
   * Holds one hand-over at most; the next call back replaces it.
   */
  #rung?: { readonly room: string; readonly callees: readonly CallPerson[] };

  ring(room: string, callees: readonly CallPerson[], group?: CallGroup): void {
    const usernames = calleeNames(callees);
    this.#signal(callees, { room, group: group ?? '', groupId: group?.group_id ?? '', usernames });
  }

  cancel(room: string, callees: readonly CallPerson[]): void {
    this.#signal(callees, { room, status: CANCELLED_BY_CALLER });
  }

  /** Calls the people of an earlier call again, in the same room. */
  callintiate({ room, participants }: CallRecord): Promise<boolean> {
    const callees = othersToRing(participants, session.me);
    this.ring(room, callees);
    this.#rung = { room, callees };
    return this.#router.navigateByUrl(callAddress(room));
  }

  /** Those who were rung into the room just before its page opened. */
  takeRung(room: string): readonly CallPerson[] {
    // Emptied even when the room differs, so a list can be taken once only and an old one never
    // reaches a later call.
    const rung = this.#rung;
    this.#rung = undefined;
    return rung?.room === room ? rung.callees : [];
  }

  #signal(callees: readonly CallPerson[], signal: CallSignal): void {
    this.#sockets.init();
    const user = session.user as CallSignal['user'];
    for (const { _id } of callees) {
      this.#sockets.subscribeForAudioVideoCall(_id);
      this.#sockets.emitForAudioVideoCall({ ...signal, user });
    }
  }
}
