import { DestroyRef, ElementRef, inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { LoggerService } from '../logger.ts';
import { session } from '../session/session.ts';

const KEY = 'interrupted_input';

interface Interrupted {
  readonly owner: string;
  readonly page: string;
  readonly inputs: Readonly<Record<string, unknown>>;
}

type Holder = () => readonly [key: string, input: unknown] | undefined;

/** The signed-in person in their enterprise; nobody for guests, who share an account. */
function personNow(): string | undefined {
  const { token, me, enterpriseId, isGuest } = session;
  return token && me && !isGuest ? `${me}@${enterpriseId}` : undefined;
}

/**
 * What was typed when the session ended. The same person finds it again in this tab, on the same page. Every sign-in ends
 * with a reload, so it is read when the app starts.
 */
@Injectable({ providedIn: 'root' })
export class InterruptedInput {
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  /** Another tab may have cleared the storage before this one hears of it. */
  readonly #owner = personNow();
  readonly #holders = new Set<Holder>();
  #found: Interrupted | undefined;

  constructor() {
    const found = this.#stored();
    // On the sign-in page it waits.
    if (!found || !session.token) return;
    sessionStorage.removeItem(KEY);
    if (found.owner !== this.#owner) return;
    this.#found = found;
    this.#router.events
      .pipe(filter((event) => event instanceof NavigationEnd && event.urlAfterRedirects !== found.page))
      .subscribe(() => (this.#found = undefined));
  }

  /** Asks for what was typed, as long as the component that calls this is shown. `input` must survive as JSON. */
  watch(input: Holder): void {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const holder = () => (host.isConnected ? input() : undefined);
    this.#holders.add(holder);
    inject(DestroyRef).onDestroy(() => this.#holders.delete(holder));
  }

  /** The session has ended. */
  keep(): void {
    const inputs = Object.fromEntries([...this.#holders].flatMap((holder) => [holder()].filter((one) => !!one)));
    if (!this.#owner || !Object.keys(inputs).length) return;
    const kept: Interrupted = { owner: this.#owner, page: this.#router.url, inputs };
    try {
      sessionStorage.setItem(KEY, JSON.stringify(kept));
    } catch (error) {
      // A tab may store some megabytes only.
      this.#logger.setLoggerError('InterruptedInput', 'keep', error);
    }
  }

  /** To which somebody who has just signed in returns for what they had typed. */
  page(): string | undefined {
    const found = this.#stored();
    return found?.owner === personNow() ? found?.page : undefined;
  }

  find<Input>(key: string | undefined): Input | undefined {
    return key === undefined ? undefined : (this.#found?.inputs[key] as Input | undefined);
  }

  /** It was put in again, and is now the form's. */
  forget(key: string | undefined): void {
    if (this.#found && key !== undefined)
      this.#found = { ...this.#found, inputs: { ...this.#found.inputs, [key]: undefined } };
  }

  #stored(): Interrupted | undefined {
    const text = sessionStorage.getItem(KEY);
    return text ? (JSON.parse(text) as Interrupted) : undefined;
  }
}
