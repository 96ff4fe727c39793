import { Component } from '@angular/core';

/** Where a call ends on iPhones and iPads. */
@Component({
  selector: 'app-voipcallredirect',
  template: `
    <h1>CallRedirect</h1>
    <img src="assets/images/go-back-icon.png" alt="" width="96" height="96" />
    <p>Call completed. Please close the browser.</p>
  `,
  styles: `
    :host {
      display: grid;
      gap: 24px;
      justify-items: center;
      max-width: 420px;
      margin: 32px auto;
      padding: 32px 24px;
      border-radius: var(--surface-radius);
      background: var(--surface-color);
      border: 1px solid var(--line-color);
      text-align: center;
    }
    h1 {
      font-size: var(--page-title-text-size);
    }
  `,
})
export class VoipcallredirectComponent {}
