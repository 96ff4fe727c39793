import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';

/** Handles the OAuth redirect from the hosted sign-in service to "/callback". */
@Injectable({ providedIn: 'root' })
export class HostedSignIn {
  readonly #router = inject(Router);

  /** Handles a deep link; only the sign-in's redirect URI is followed. */
  onRedirectUri(url: string): void {
    const [, rest = ''] = /\/callback([?#].*)?$/.exec(url) ?? [];
    if (url.includes('/callback')) void this.#router.navigateByUrl(`/callback${rest}`);
  }

  /** Reads the token from the URL fragment. */
  parseAccessToken(url = location.href): string | undefined {
    return new URLSearchParams(new URL(url).hash.slice(1)).get('access_token') ?? undefined;
  }
}
