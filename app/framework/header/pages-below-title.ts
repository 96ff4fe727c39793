import { Injectable, signal } from '@angular/core';
import type { SubmenuItem } from '../../../domain/admin/config/menu.ts';

/** The pages about the open record that buttons below its title lead to. */
@Injectable({ providedIn: 'root' })
export class PagesBelowTitle {
  readonly entries = signal<readonly SubmenuItem[]>([]);
}
