import { Injectable } from '@angular/core';
import { Subject, type Subscription } from 'rxjs';

/** Publish/subscribe by topic, without replay: late subscribers miss earlier messages. */
@Injectable({ providedIn: 'root' })
export class EventBusService {
  readonly #channels = new Map<string, Subject<unknown>>();

  subscribe<T = unknown>(topic: string, handler: (data: T) => void): Subscription {
    let channel = this.#channels.get(topic);
    if (!channel) this.#channels.set(topic, (channel = new Subject()));
    return channel.subscribe((data) => handler(data as T));
  }

  publish(topic: string, data?: unknown): void {
    this.#channels.get(topic)?.next(data);
  }

  destroy(topic: string): void {
    this.#channels.get(topic)?.complete();
    this.#channels.delete(topic);
  }
}
