import { inject, Injectable } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { SWITCH_ENTERPRISE } from '../../core/markup/safe-markup.ts';
import { SharedService } from '../../core/shared-service.ts';

/** The part behind "?" is an object as JSON text, as pages write it, or an ordinary query. */
function queryOf(text: string): Params | undefined {
  if (!text) return undefined;
  return text.startsWith('{') ? (JSON.parse(text) as Params) : Object.fromEntries(new URLSearchParams(text));
}

/** Follows the links that stand in the cells of a table. */
@Injectable()
export class CellLinks {
  readonly #router = inject(Router);
  readonly #shared = inject(SharedService);

  follow(event: MouseEvent): void {
    const link = (event.target as Element | null)?.closest('a');
    const href = link?.getAttribute('href');
    if (!link || !href) return;
    const enterprise = link.getAttribute(SWITCH_ENTERPRISE);
    if (!enterprise && /^[a-z]+:/i.test(href)) {
      link.target = '_blank';
      return;
    }
    event.preventDefault();
    if (enterprise) {
      this.#shared.emitSwitchEnterprise(JSON.parse(enterprise));
      return;
    }
    const [route = '', ...query] = href.split('?');
    const tree = this.#router.createUrlTree([route], { queryParams: queryOf(query.join('?')) });
    if (event.ctrlKey || event.metaKey) window.open(this.#router.serializeUrl(tree), '_blank');
    else void this.#router.navigateByUrl(tree);
  }
}
