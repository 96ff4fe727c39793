import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { Capacitor, registerPlugin } from '@capacitor/core';
import { LoggerService } from '../logger.ts';
import { AuthService } from '../rest/auth-service.ts';

const WORKER = 'push-worker.js';
const DEVICE_PLUGIN = 'FirebaseMessaging';

const hasPush = () => 'serviceWorker' in navigator && 'PushManager' in globalThis && 'Notification' in globalThis;

/** Push messages, by which a group call reaches a browser in which the app is not open. */
@Injectable({ providedIn: 'root' })
export class PushTokens {
  readonly #rest = inject(AuthService);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  /** The person has neither allowed nor refused notifications yet. */
  readonly mayAsk = signal(hasPush() && Notification.permission === 'default');

  /** The subscription that the browser has already, as text; empty without one. */
  async getBrowserToken(): Promise<string> {
    if (!hasPush()) return '';
    const subscription = await (await navigator.serviceWorker.getRegistration())?.pushManager.getSubscription();
    return subscription ? JSON.stringify(subscription) : '';
  }

  /** The installed app's token; empty in a browser. */
  async getFcmToken(): Promise<string> {
    if (!Capacitor.isPluginAvailable(DEVICE_PLUGIN)) return '';
    return (await registerPlugin<{ getToken(): Promise<{ token: string }> }>(DEVICE_PLUGIN).getToken()).token;
  }

  /** For a signed-in person: follows clicks on the worker's notifications, and gives this session the subscription. */
  start(): void {
    if (!hasPush()) return;
    navigator.serviceWorker.addEventListener('message', ({ data }: MessageEvent<{ roomnumber?: string }>) => {
      if (data?.roomnumber) void this.#router.navigate(['/call', data.roomnumber]);
    });
    navigator.serviceWorker.startMessages();
    void this.#subscribe();
  }

  async ask(): Promise<void> {
    this.mayAsk.set((await Notification.requestPermission()) === 'default');
    void this.#subscribe();
  }

  async #subscribe(): Promise<void> {
    if (!hasPush() || Notification.permission !== 'granted') return;
    try {
      await navigator.serviceWorker.register(WORKER);
      const { pushManager } = await navigator.serviceWorker.ready;
      const { publicKey } = await this.#rest.read<{ publicKey: string }>('api/v1/pushkey', { fresh: true });
      const subscribe = () => pushManager.subscribe({ userVisibleOnly: true, applicationServerKey: publicKey });
      const subscription = await subscribe().catch(async (error: Error) => {
        // The browser has a subscription for an earlier installation's key.
        if (error.name !== 'InvalidStateError') throw error;
        await (await pushManager.getSubscription())?.unsubscribe();
        return subscribe();
      });
      await this.#rest.write('POST', 'api/v1/pushtoken', { browsertoken: JSON.stringify(subscription) });
    } catch (error) {
      this.#logger.setLoggerError('PushTokens', 'subscribe', error);
    }
  }
}
