import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';

/** The way back from the hosted sign-in service: the page at "/callback" reads what it sent along. */
@Injectable({ providedIn: 'root' })
export class HostedSignIn {
  readonly #router = inject(Router);

  /** An address that opened the installed app. Only the sign-in's return address leads anywhere. */
  onRedirectUri(url: string): void {
    const [, rest = ''] = /\/callback([?#].*)?$/.exec(url) ?? [];
    if (url.includes('/callback')) void this.#router.navigateByUrl(`/callback${rest}`);
  }

  /** The token in the part of an address that browsers keep to themselves. */
  parseAccessToken(url = location.href): string | undefined {
    return new URLSearchParams(new URL(url).hash.slice(1)).get('access_token') ?? undefined;
  }
}
