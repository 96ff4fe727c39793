import { Component, inject, resource, type Signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import { fullName } from '../../../domain/records/person.ts';
import { CallrecordService } from '../../core/calls/callrecord-service.ts';
import { CallAvatarComponent } from './call-avatar.component.ts';
import { CallTimePipe } from './call-time.pipe.ts';

export interface ActivePeopleData {
  readonly roomnumber: string;
  readonly enterprise_id: number;
  readonly pageName: string;
  /** Changes when somebody comes or goes. */
  readonly changes: Signal<unknown>;
}

@Component({
  selector: 'app-active-people-list',
  imports: [CallAvatarComponent, CallTimePipe, MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'CALL.ACTIVE_PEOPLE' | translate }}</h2>
    <mat-dialog-content>
      @if (people.hasValue() && people.value().length) {
        <ul>
          @for (row of people.value(); track row.id) {
            <li class="person">
              <app-call-avatar [person]="row.user_profile_id" />
              <span class="lines">
                {{ fullName(row.user_profile_id) }}
                <small
                  >{{ 'NEW_VARIABLES.CALL_JOINED' | translate }}:
                  <span class="moment">{{ row.joined_at | callTime }}</span></small
                >
              </span>
            </li>
          }
        </ul>
      } @else if (people.error()) {
        <button matButton (click)="people.reload()">{{ 'LISTS.TRY_AGAIN' | translate }}</button>
      } @else if (!people.isLoading()) {
        <p class="none">{{ 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' | translate }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton mat-dialog-close>{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</button>
    </mat-dialog-actions>
  `,
  styleUrl: './people-rows.scss',
})
export class ActivePeopleListComponent {
  readonly #data = inject<ActivePeopleData>(MAT_DIALOG_DATA);
  readonly #records = inject(CallrecordService);
  protected readonly fullName = fullName;
  protected readonly people = resource({
    params: this.#data.changes,
    loader: () => this.#records.activePeople(this.#data.roomnumber),
  });
}
