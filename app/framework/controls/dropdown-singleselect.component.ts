import { CDK_CONNECTED_OVERLAY_DEFAULT_CONFIG } from '@angular/cdk/overlay';
import { afterRenderEffect, Component, computed, ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { MatSelectModule } from '@angular/material/select';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '../../core/screen.ts';
import { ChoiceControl } from './choice-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';
import { sameId } from './option.ts';
import { pinnedHeight } from './pinned-height.ts';

/** The list leaves a form's pinned buttons free. A select sets its margin several times, so the margin itself looks. */
const clearOfButtons = {
  provide: CDK_CONNECTED_OVERLAY_DEFAULT_CONFIG,
  useFactory: () => {
    const control = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    return {
      viewportMargin: {
        get bottom() {
          return pinnedHeight(control);
        },
      },
    };
  },
};

/** A choice from a short list. Phones show their own picker. */
@Component({
  selector: 'app-dropdown-singleselect',
  imports: [
    FieldMessageComponent,
    MatFormFieldModule,
    MatInputModule,
    MatSelectModule,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  providers: [clearOfButtons],
  templateUrl: './dropdown-singleselect.component.html',
  styleUrls: ['./field-control.scss', './whole-text.scss'],
  host: { '(focusin)': 'awake.set(true)', '(pointerenter)': 'awake.set(true)' },
})
export class DropdownSingleselectComponent extends ChoiceControl {
  /** What to do first, once it is known that there is nothing to choose from. */
  readonly missing = input('');
  /** What an empty list says while it isn't known whether there are options. */
  readonly note = input('');
  protected readonly phone = inject(Screen).phoneWindow;
  protected readonly native = viewChild<ElementRef<HTMLSelectElement>>('native');
  /** Options render on first hover or focus: a form can hold many long lists. */
  protected readonly awake = signal(false);
  protected readonly drawn = computed(() =>
    this.awake() ? this.options() : this.options().filter(({ ID }) => sameId(ID, this.defaultValue())),
  );

  constructor() {
    super();
    // Browsers tell screen readers that an empty required select is invalid, also before anybody has turned to it.
    afterRenderEffect(() => this.native()?.nativeElement.setAttribute('aria-invalid', String(!!this.message())));
  }
}
