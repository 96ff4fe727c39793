import { Component } from '@angular/core';
import { version } from '../../../package.json';
import { selectedInstance } from '../header/selected-instance.ts';

/** Which server the app talks to, and the app's own version. */
@Component({ selector: 'app-version', template: '{{ instance }}v{{ version }}' })
export class AppVersionComponent {
  protected readonly instance = selectedInstance();
  protected readonly version = version;
}
