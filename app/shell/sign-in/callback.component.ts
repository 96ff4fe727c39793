import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { LoggerService } from '../../core/logger.ts';
import { HostedSignIn } from '../../core/session/hosted-sign-in.ts';

/** Where the hosted sign-in service returns to. The sign-in itself stays with the server, so the person goes on there. */
@Component({ selector: 'app-callback', template: '<p> Loading... </p>', preserveWhitespaces: true })
export class CallbackComponent {
  constructor() {
    if (!inject(HostedSignIn).parseAccessToken())
      inject(LoggerService).setLoggerError(
        'CallbackComponent',
        'parseAccessToken',
        'The return address holds no token',
      );
    // The address holds a secret: it must not stay in the history.
    void inject(Router).navigateByUrl('/login', { replaceUrl: true });
  }
}
