/*
 * Wraps the general list page to put the team's note into it. The parent team goes to the note and
 * the kind to the list. Calls that the router's page keeping makes on this component are passed on
 * to the list page inside, which holds the actual rows.
 */
import { Component, input, viewChild } from '@angular/core';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { KeptPage } from '../../core/navigation/route-reuse.ts';
import type { Kind } from '../../framework/kinds/kind.ts';
import { ListPageComponent } from '../../framework/lists/list-page.component.ts';
import { TeamListsNoteComponent } from './team-lists-note.component.ts';

/** A team's plain list of members, below a note that tells them from its squad. */
@Component({
  selector: 'app-team-members-list',
  imports: [ListPageComponent, TeamListsNoteComponent],
  template: `
    <app-list-page [kind]="kind()"><app-team-lists-note [record]="parent()" [isSquad]="false" /></app-list-page>
  `,
})
export class TeamMembersListComponent implements KeptPage {
  readonly kind = input.required<Kind<StoredRecord>>();
  readonly parent = input.required<StoredRecord>();
  /**
   * A required query throws when read before the view exists, so entered and renew may only be
   * called once the page has rendered.
   */
  protected readonly page = viewChild.required(ListPageComponent);

  entered(): void {
    this.page().entered();
  }
  /**
   * Hands back the inner page's promise, so that a caller can wait for the renewal; undefined
   * means there is nothing to wait for.
   */
  renew(): Promise<void> | undefined {
    return this.page().renew();
  }
}
