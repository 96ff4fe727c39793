import { Component, computed, input } from '@angular/core';
import type { CallPerson } from '../../../domain/messaging/call-record.ts';
import { fullName, pictureOf } from '../../../domain/records/person.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';

@Component({
  selector: 'app-call-avatar',
  imports: [AvatarComponent],
  template: `<app-avatar [picture]="picture()" [name]="name()" />`,
  styles: `
    :host {
      flex: none;
    }
    app-avatar {
      width: var(--avatar-size, 40px);
      font-size: calc(var(--avatar-size, 40px) * 0.38);
    }
  `,
})
export class CallAvatarComponent {
  readonly person = input.required<CallPerson>();
  protected readonly picture = computed(() => pictureOf(this.person()));
  protected readonly name = computed(() => fullName(this.person()));
}
