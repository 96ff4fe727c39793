import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { BluetoothScreenComponent } from '../../facilities/index.ts';
import { HeaderCounts } from './header-counts.ts';
import { HeaderState } from './header-state.ts';
import { ModesLanguagesComponent } from './modes-languages.component.ts';
import { SignedInPerson } from './signed-in-person.ts';

/** The counts and the settings, which both headers show; guests also find the way to an account here. */
@Component({
  selector: 'app-header-actions',
  imports: [BluetoothScreenComponent, ModesLanguagesComponent, RouterLink, TranslatePipe],
  templateUrl: './header-actions.component.html',
  styleUrl: './header-actions.component.scss',
})
export class HeaderActionsComponent {
  protected readonly header = inject(HeaderState);
  protected readonly counts = inject(HeaderCounts);
  protected readonly person = inject(SignedInPerson);
  readonly #look = inject(EnterpriseLook);
  protected readonly hasBluetoothScreen = computed(
    () => this.#look.storedSettings()?.screens?.bluetooth_screen?.is_screen_enabled === true,
  );
}
