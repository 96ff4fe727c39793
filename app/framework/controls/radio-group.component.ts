import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatRadioModule } from '@angular/material/radio';
import { TranslatePipe } from '@ngx-translate/core';
import { ChoiceControl } from './choice-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';

/** A few choices that are all in sight. */
@Component({
  selector: 'app-radio-group',
  imports: [FieldMessageComponent, MatRadioModule, ReactiveFormsModule, TranslatePipe],
  styleUrl: './field-control.scss',
  styles: `
    .caption {
      display: block;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    mat-radio-group {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--gap);
    }
  `,
  template: `
    @if (label()) {
      <span class="caption" aria-hidden="true">{{ label() | translate }}{{ mandatory() ? ' *' : '' }}</span>
    }
    <mat-radio-group
      [id]="id()"
      [formControl]="control"
      [required]="mandatory()"
      [aria-label]="label() | translate"
      (change)="change($event.value)"
    >
      @for (option of options(); track option.ID) {
        <mat-radio-button [value]="option.ID">{{ option.NAME | translate }}</mat-radio-button>
      }
    </mat-radio-group>
    @if (message(); as fault) {
      <app-field-message class="fault" role="alert" [message]="fault" />
    }
  `,
})
export class RadioGroupComponent extends ChoiceControl {}
