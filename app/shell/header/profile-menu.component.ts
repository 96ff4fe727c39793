import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isDeactivation } from '../../../domain/admin/config/menu-rules.ts';
import { mayAskFor } from '../../../domain/admin/users/user-type-states.ts';
import { Screen } from '../../core/screen.ts';
import { UserRegistrationByTypeComponent } from '../registration/user-registration-by-type.component.ts';
import { DropPanelComponent } from './drop-panel.component.ts';
import { EnterpriseListComponent } from './enterprise-list.component.ts';
import { EnterpriseSwitch } from './enterprise-switch.ts';
import { HeaderCounts } from './header-counts.ts';
import { HeaderState } from './header-state.ts';
import { PersonPictureComponent } from './person-picture.component.ts';
import { type OfferedType, SignedInPerson } from './signed-in-person.ts';

/** The profile menu. On phones it includes the enterprise switch. */
@Component({
  selector: 'app-profile-menu',
  imports: [
    DropPanelComponent,
    EnterpriseListComponent,
    PersonPictureComponent,
    TranslatePipe,
    UserRegistrationByTypeComponent,
  ],
  templateUrl: './profile-menu.component.html',
  styleUrl: './profile-menu.component.scss',
})
export class ProfileMenuComponent {
  protected readonly header = inject(HeaderState);
  protected readonly counts = inject(HeaderCounts);
  protected readonly person = inject(SignedInPerson);
  protected readonly enterprises = inject(EnterpriseSwitch);
  protected readonly phone = inject(Screen).phoneFrame;
  protected readonly isDeactivation = isDeactivation;
  /** The list of enterprises is open. */
  protected readonly updownbutton = signal(false);

  /** The user type that the person wants to be registered as. */
  protected readonly regSelectedUserTypeObj = signal<OfferedType | undefined>(undefined);

  /** Each user type with what can be said of it in this frame. */
  protected readonly types = computed(() => {
    const states = this.person.typeStates();
    return this.person.userTypes().map((type) => ({
      type,
      state: states?.byType[type.user_type_id],
      enabled: mayAskFor(type.user_type_id, states),
    }));
  });

  /** Every request opens the form, also a second one for the same type. */
  protected requestToChangeUserType(type: OfferedType): void {
    this.regSelectedUserTypeObj.set({ ...type });
  }
}
