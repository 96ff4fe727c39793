/*
 * Keeps the list of other devices in a room in step with the news from the socket. The name must
 * be set before enter, because it goes out with the announcement and filters the incoming news.
 */
import { inject, Injectable, signal, type OnDestroy } from '@angular/core';
import { Subject, Subscription } from 'rxjs';
import { conferenceEvents, type Peer, type RoomNews } from '../../../../domain/messaging/conference.ts';
import { SocketService } from '../../../core/sockets/socket-service.ts';

/** This device's presence in a room on our own server, whatever carries the sound and picture. */
@Injectable()
export class CallRoom implements OnDestroy {
  readonly #sockets = inject(SocketService);
  readonly #listening = new Subscription();
  readonly news = new Subject<RoomNews>();
  /** The other devices. */
  readonly peers = signal<readonly Peer[]>([]);
  name = '';

  enter(): void {
    const announce = () => this.#sockets.emitEvent(conferenceEvents.ENTER, this.name);
    const messages = this.#sockets.subscribeEvent<RoomNews>(conferenceEvents.NEWS);
    // Subscribed before the first announcement, so that the reply to it can't be missed.
    this.#listening.add(messages.subscribe((news) => news.room === this.name && this.#note(news)));
    // The server forgets a connection that drops.
    this.#listening.add(this.#sockets.connected.subscribe(announce));
    announce();
  }

  relay(to: string, data: object): void {
    this.#sockets.emitEvent(conferenceEvents.RELAY, { to, data });
  }

  leave(): void {
    // Both CallState and ngOnDestroy call this; the closed subscription makes sure that LEAVE goes
    // out once.
    if (this.#listening.closed) return;
    this.#listening.unsubscribe();
    this.#sockets.emitEvent(conferenceEvents.LEAVE, this.name);
  }

  ngOnDestroy(): void {
    this.leave();
  }

  #note(news: RoomNews): void {
    // Replaces the whole list, so entering again after a dropped connection leaves no duplicates.
    if (news.kind === 'entered') this.peers.set(news.peers);
    if (news.kind === 'joined') this.peers.update((peers) => [...peers, news.peer]);
    if (news.kind === 'left') this.peers.update((peers) => peers.filter(({ id }) => id !== news.id));
    // Comes last, so that subscribers find the peers up to date.
    this.news.next(news);
  }
}
