import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';

/** Forgets everything that this browser has stored of the app. */
@Component({ selector: 'app-reset-storage', template: '<p>reset-storage works!</p>' })
export class ResetStorageComponent {
  constructor() {
    localStorage.clear();
    void inject(Router).navigateByUrl('/login');
  }
}
