import { Component, computed, inject, linkedSignal, resource, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe } from '@ngx-translate/core';
import { debounceTime } from 'rxjs';
import type { CallPerson } from '../../../domain/messaging/call-record.ts';
import { fullName } from '../../../domain/records/person.ts';
import { FoundCountComponent } from '../../framework/table/found-count.component.ts';
import { CallAvatarComponent } from './call-avatar.component.ts';
import { CallablePeople } from './callable-people.ts';

export interface PickerData {
  /** Those who are in the call or being rung. */
  readonly present: readonly number[];
  readonly most: number;
}

const TYPING_MS = 250;

/** Closes with the people to ring into the call. */
@Component({
  selector: 'app-call-participant-picker',
  imports: [FoundCountComponent, CallAvatarComponent, MatButtonModule, MatDialogModule, MatInputModule, TranslatePipe],
  template: `
    <h2 mat-dialog-title>{{ 'CALL.ADD_PEOPLE' | translate }}</h2>
    <div class="top">
      <ul class="chosen">
        @for (person of chosen(); track person._id) {
          @let remove = ('COMMON_BUTTONS.BUTTON_REMOVE' | translate) + ': ' + fullName(person);
          <li>
            <button type="button" [title]="remove" [attr.aria-label]="remove" (click)="drop($index)">
              <app-call-avatar [person]="person" />
              <i class="fas fa-xmark" aria-hidden="true"></i>
            </button>
          </li>
        }
      </ul>
      <mat-form-field appearance="outline" subscriptSizing="dynamic">
        <mat-label>{{ 'CALL.SEARCH_PEOPLE' | translate }}</mat-label>
        <input #box matInput type="search" (input)="typed.set(box.value)" />
      </mat-form-field>
      <small role="status">{{ isFull() ? ('CALL.FULL' | translate: { most: data.most }) : '' }}</small>
    </div>
    <mat-dialog-content>
      <app-found-count [count]="typed() && !people.isLoading() ? offered().length : undefined" />
      <ul>
        @for (person of offered(); track person._id) {
          <li>
            <button type="button" class="person" [disabled]="isFull()" (click)="add(person)">
              <app-call-avatar [person]="person" />{{ fullName(person) }}
            </button>
          </li>
        }
      </ul>
      @if (people.error()) {
        <button matButton (click)="people.reload()">{{ 'LISTS.TRY_AGAIN' | translate }}</button>
      } @else if (!offered().length && !people.isLoading()) {
        <p class="none">{{ 'COMMON_VALIDATION_MESSAGES.VALID_NO_RESULTS_FOUND' | translate }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton [mat-dialog-close]="undefined">{{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}</button>
      <button matButton="filled" [disabled]="!chosen().length" [mat-dialog-close]="chosen()">
        {{ 'COMMON_BUTTONS.BUTTON_ADD' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styleUrl: './people-rows.scss',
  styles: `
    .top {
      display: grid;
      gap: 8px;
      padding: 0 24px;
    }
    mat-dialog-content {
      height: 40dvh;
    }
    li button {
      position: relative;
      padding: 0;
      border: 0;
      background: none;
      cursor: pointer;
    }
    li button:disabled {
      opacity: 0.5;
      cursor: default;
    }
    .chosen {
      display: flex;
      flex-wrap: wrap;
      gap: 12px;
    }
    .chosen i {
      position: absolute;
      inset: -4px -4px auto auto;
      width: 1.125rem;
      border-radius: 50%;
      background: var(--body-text-color);
      color: var(--surface-color);
      font-size: 0.6875rem;
      line-height: 1.125rem;
    }
  `,
})
export class CallParticipantPickerComponent {
  protected readonly data = inject<PickerData>(MAT_DIALOG_DATA);
  readonly #directory = inject(CallablePeople);
  protected readonly fullName = fullName;
  protected readonly typed = signal('');
  readonly #search = toSignal(toObservable(this.typed).pipe(debounceTime(TYPING_MS)), { initialValue: '' });
  protected readonly people = resource({
    params: this.#search,
    loader: async ({ params }) => (await this.#directory.search(params.trim())) as CallPerson[],
  });
  /** The last answer stays while the next one is on its way. */
  readonly #found = linkedSignal<CallPerson[] | undefined, CallPerson[]>({
    source: () => (this.people.hasValue() ? this.people.value() : undefined),
    computation: (rows, before) => rows ?? before?.value ?? [],
  });
  protected readonly chosen = signal<readonly CallPerson[]>([]);
  protected readonly offered = computed(() => {
    const taken = [...this.data.present, ...this.chosen().map(({ _id }) => _id)];
    return this.#found().filter(({ _id }) => !taken.includes(_id));
  });
  protected readonly isFull = computed(() => this.data.present.length + this.chosen().length >= this.data.most);

  protected add(person: CallPerson): void {
    this.chosen.update((chosen) => [...chosen, person]);
  }
  protected drop(position: number): void {
    this.chosen.update((chosen) => chosen.toSpliced(position, 1));
  }
}
