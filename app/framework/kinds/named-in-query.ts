import { inject } from '@angular/core';
import { Router } from '@angular/router';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import { Collections } from '../../core/rest/collections.ts';

/** The record whose id the address has under this key: a list below it leads to the common create page so. */
export async function namedInQuery<T extends object>(core: CoreOf<T>, key: string): Promise<T | undefined> {
  const id = inject(Router).routerState.snapshot.root.queryParamMap.get(key);
  return id && /^\d+$/.test(id) ? inject(Collections).of(core).get(id) : undefined;
}
