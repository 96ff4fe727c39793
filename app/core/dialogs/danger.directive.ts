import { computed, Directive, input } from '@angular/core';

/** Marks the button of an action that deletes something. Its icon tells: only such actions have a bin. */
@Directive({ selector: '[appDanger]', host: { '[class.danger]': 'isDanger()' } })
export class DangerDirective {
  /** The action's icon. */
  readonly appDanger = input.required<string | undefined>();
  protected readonly isDanger = computed(() => !!this.appDanger()?.startsWith('trash'));
}
