/*
 * Keeps one direct connection per other device in the room and steers them by the room's news.
 * Arrivals build links, departures close them, and relayed data goes to the link whose peer sent
 * it. The links share one setup, and with it one OwnMedia, whose change callback makes the current
 * links tell their peers what is sent now. Nothing happens until start() subscribes.
 */
import { signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import type { IceServer, Peer, RoomNews } from '../../../../domain/messaging/conference.ts';
import { fullName } from '../../../../domain/records/person.ts';
import type { CallRoom } from './call-room.ts';
import type { Conference, ConferenceListener, ParticipantInfo } from './conference.ts';
import { OwnMedia } from './own-media.ts';
import { PeerLink, type LinkSetup, type PeerMessage } from './peer-link.ts';

/** A call from browser to browser: each device is connected to every other one. */
export class MeshConference implements Conference {
  readonly links = signal<readonly PeerLink[]>([]);
  readonly media = new OwnMedia(() => this.links().forEach((link) => link.sendOwnMedia()));
  readonly #room: CallRoom;
  readonly #setup: LinkSetup;
  #listening?: Subscription;

  constructor(room: CallRoom, iceServers: IceServer[], failed: LinkSetup['failed']) {
    this.#room = room;
    this.#setup = { iceServers, failed, media: this.media, send: (to, message) => room.relay(to, message) };
  }

  /** Doesn't wait for the camera: the browser may ask for permission first, and the others are heard meanwhile. */
  async start(_container: HTMLElement, listener: ConferenceListener): Promise<void> {
    this.#listening = this.#room.news.subscribe((news) => this.#follow(news, listener));
  }

  participantsInfo(): ParticipantInfo[] {
    return this.links().map(({ peer }) => ({ participantId: peer.id, displayName: fullName(peer.user_profile_id) }));
  }
  /**
   * Counts this device too, which has no link: two links give 3.
   */
  numberOfParticipants(): number {
    return this.links().length + 1;
  }

  /**
   * Unsubscribes first, so that no late news can build a link after the others are closed.
   */
  dispose(): void {
    this.#listening?.unsubscribe();
    this.#drop(() => true);
    this.media.close();
  }

  #follow(news: RoomNews, listener: ConferenceListener): void {
    const add = (peer: Peer, offers: boolean) => {
      this.links.update((links) => [...links, new PeerLink(peer, offers, this.#setup)]);
      listener.participantJoined(peer.id);
    };
    switch (news.kind) {
      case 'entered':
        // Entering again starts afresh, since links from an earlier stay would otherwise stand
        // beside the new ones.
        this.#drop(() => true);
        // The newcomer waits for offers, while those already there get 'joined' and offer.
        return news.peers.forEach((peer) => add(peer, false));
      case 'joined':
        return add(news.peer, true);
      case 'left':
        this.#drop((link) => link.peer.id === news.id);
        return listener.participantLeft(news.id);
      case 'relayed':
        // News from a peer without a link is ignored.
        return this.links()
          .find((link) => link.peer.id === news.id)
          ?.receive(news.data as PeerMessage);
    }
  }

  #drop(isGone: (link: PeerLink) => boolean): void {
    for (const link of this.links().filter(isGone)) link.close();
    this.links.update((links) => links.filter((link) => !isGone(link)));
  }
}
