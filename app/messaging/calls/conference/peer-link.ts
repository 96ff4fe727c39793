/*
 * Negotiates and runs one WebRTC connection, with the signalling carried by the setup's send().
 * Whatever touches descriptions, candidates or senders goes through one promise queue, while the
 * flags telling which kinds are sent bypass it. The offering side creates the audio and video
 * transceivers; the other side gets them from the first offer, attaches its tracks and answers.
 */
import { signal } from '@angular/core';
import type { IceServer, Peer } from '../../../../domain/messaging/conference.ts';
import { KINDS, type MediaKind, type OwnMedia } from './own-media.ts';

export interface PeerMessage {
  readonly description?: RTCSessionDescriptionInit;
  readonly candidate?: RTCIceCandidateInit;
  readonly sends?: Readonly<Record<MediaKind, boolean>>;
}

export interface LinkSetup {
  readonly iceServers: IceServer[];
  readonly media: OwnMedia;
  send(to: string, message: PeerMessage): void;
  failed(error: unknown): void;
}

/** The connection to one other device. Only the one that was in the room first makes offers, so they never cross. */
export class PeerLink {
  readonly peer: Peer;
  readonly stream = new MediaStream();
  /**
   * Assumed until the peer's first message with its own flags arrives.
   */
  readonly sends = signal<Readonly<Record<MediaKind, boolean>>>({ audio: true, video: false });
  readonly state = signal<RTCPeerConnectionState>('new');
  readonly #setup: LinkSetup;
  readonly #connection: RTCPeerConnection;
  #steps: Promise<void> = Promise.resolve();

  constructor(peer: Peer, offers: boolean, setup: LinkSetup) {
    this.peer = peer;
    this.#setup = setup;
    const connection = (this.#connection = new RTCPeerConnection({ iceServers: setup.iceServers }));
    connection.addEventListener('track', ({ track }) => this.stream.addTrack(track));
    connection.addEventListener('icecandidate', ({ candidate }) => {
      // A null candidate only marks the end of gathering and is not passed on.
      if (candidate) this.#send({ candidate: candidate.toJSON() });
    });
    connection.addEventListener('connectionstatechange', () => {
      this.state.set(connection.connectionState);
      // Restarting ICE fires negotiationneeded, which sends a new offer. The answering side waits
      // for that offer.
      if (offers && connection.connectionState === 'failed') connection.restartIce();
    });
    if (offers) {
      connection.addEventListener('negotiationneeded', () => this.#inOrder(() => this.#describe()));
      // Both kinds from the start: switching the camera on later then needs no new offer.
      for (const kind of KINDS) connection.addTransceiver(kind);
    }
    this.sendOwnMedia();
  }

  receive({ description, candidate, sends }: PeerMessage): void {
    if (sends) this.sends.set(sends);
    this.#inOrder(async () => {
      if (candidate) await this.#connection.addIceCandidate(candidate);
      if (description) await this.#connection.setRemoteDescription(description);
      if (description?.type !== 'offer') return;
      // Tracks are attached before answering, because transceivers made by a remote offer start as
      // receive-only and the answer would say so.
      await this.#attach();
      await this.#describe();
    });
  }

  sendOwnMedia(): void {
    const { audio, video } = this.#setup.media.tracks();
    this.#send({ sends: { audio: !!audio, video: !!video } });
    // On the answering side this finds no transceivers before the first offer, so receive()
    // attaches again after it.
    this.#inOrder(() => this.#attach());
  }

  close(): void {
    this.#connection.close();
  }

  async #attach(): Promise<void> {
    for (const transceiver of this.#connection.getTransceivers()) {
      transceiver.direction = 'sendrecv';
      const kind = transceiver.receiver.track.kind as MediaKind;
      // Replacing a track, even with null for a kind that is off, needs no new negotiation.
      await transceiver.sender.replaceTrack(this.#setup.media.tracks()[kind] ?? null);
    }
  }

  async #describe(): Promise<void> {
    // Without an argument the browser makes an offer or an answer, whichever the signalling state
    // calls for.
    await this.#connection.setLocalDescription();
    this.#send({ description: this.#connection.localDescription!.toJSON() });
  }

  #send(message: PeerMessage): void {
    this.#setup.send(this.peer.id, message);
  }

  /** A candidate can be added only after the description that it belongs to. */
  #inOrder(step: () => Promise<void>): void {
    // The catch keeps the queue usable after a failed step. Errors of steps still waiting when the
    // link closes are dropped.
    this.#steps = this.#steps.then(step).catch((error: unknown) => {
      if (this.#connection.signalingState !== 'closed') this.#setup.failed(error);
    });
  }
}
