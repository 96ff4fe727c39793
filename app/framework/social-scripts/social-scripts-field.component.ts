/*
 * Edits or shows an object of scripts that has one key for each social medium. The media come from
 * a lookup and become tabs; the field's value supplies the script for each tab's key, and a change
 * goes back as a new object through the bound field. Whether the field is locked decides between
 * text area and embedded feed, except that `showsScripts` keeps the text area, disabled, above the
 * feed. Without tabs nothing is rendered, not even the heading.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';
import { TranslatePipe } from '@ngx-translate/core';
import { LONGEST_SCRIPT, type SocialScripts } from '../../../domain/sports/teams/social-scripts.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { TextareaComponent } from '../controls/textarea.component.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { SocialFeedComponent } from './social-feed.component.ts';

/** One tab for each social medium: its script to edit or, where the field is locked, what that embeds. */
@Component({
  selector: 'app-social-scripts-field',
  imports: [MatTabsModule, SocialFeedComponent, TextareaComponent, TranslatePipe],
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 4px;
      margin-top: 16px;
    }
    h2 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
    }
    p {
      margin: 0;
      color: var(--muted-text-color);
    }
    .tab {
      padding-top: 16px;
    }
    i {
      margin-inline-start: 6px;
      font-size: 0.75rem;
    }
  `,
  template: `
    @if (tabs().length) {
      @if (!showsScripts()) {
        <h2>{{ field().label() | translate }}</h2>
      }
      @if (!field().locked()) {
        <p>{{ 'GENERAL_SETTINGS.SCRIPT_HINT' | translate }}</p>
      }
      <mat-tab-group mat-stretch-tabs="false" animationDuration="0ms">
        @for (tab of tabs(); track tab.key) {
          <mat-tab>
            <ng-template mat-tab-label>
              {{ tab.name }}
              @if (scripts()[tab.key] && (!field().locked() || showsScripts())) {
                <i class="fas fa-check" aria-hidden="true"></i>
              }
            </ng-template>
            <ng-template matTabContent>
              <div class="tab">
                @if (!field().locked() || showsScripts()) {
                  <app-textarea
                    label="GENERAL_SETTINGS.SCRIPT"
                    [defaultvalue]="scripts()[tab.key] ?? ''"
                    [maxlength]="longest"
                    [disabled]="field().locked()"
                    (valueChange)="changeScript(tab.key, $event.value)"
                  />
                }
                @if (field().locked() && scripts()[tab.key]; as script) {
                  <app-social-feed [script]="script" [name]="tab.name" />
                }
              </div>
            </ng-template>
          </mat-tab>
        }
      </mat-tab-group>
    }
  `,
})
export class SocialScriptsFieldComponent extends BoundControl {
  /** Whether the scripts are kept under the lookups' names in lower case. */
  readonly lowerCase = input(false);
  /** On settings pages: below the page's own heading, every medium with its script, also while locked. */
  readonly showsScripts = input(false);
  readonly #configuration = inject(ConfigurationService);
  readonly #logger = inject(LoggerService);

  protected readonly longest = LONGEST_SCRIPT;
  /**
   * A field without a value counts as an object without scripts, so that the lookups by key below
   * need no check of their own.
   */
  protected readonly scripts = computed(() => (this.field().value() || {}) as Partial<SocialScripts>);
  readonly #media = resource({
    defaultValue: [],
    // A failure is logged and turned into an empty list. The resource therefore does not enter its
    // error state, in which reading `value()` in `tabs` would throw, and the field just stays
    // without tabs.
    loader: () =>
      this.#configuration.lookupOptions('SOCIAL_MEDIAS').catch((error: unknown) => {
        this.#logger.setLoggerError('SocialScriptsFieldComponent', 'getApplicationOptions', error);
        return [];
      }),
  });
  /**
   * The key must be spelled as in the stored object, since it both finds and stores the script: a
   * lookup named 'ABC' is kept under 'abc' if `lowerCase` is set, otherwise under 'ABC'. An
   * unlocked field offers every medium, so that a first script can be entered. A locked one drops
   * media whose script is missing or only white space, unless `showsScripts` is set.
   */
  protected readonly tabs = computed(() =>
    this.#media
      .value()
      .map(({ NAME, lookup_name }) => ({ name: NAME, key: this.lowerCase() ? lookup_name.toLowerCase() : lookup_name }))
      .filter(({ key }) => !this.field().locked() || this.showsScripts() || this.scripts()[key]?.trim()),
  );

  protected changeScript(key: string, script: string): void {
    // The other scripts are copied along, including those under keys that have no tab, because
    // `change` gets the whole value. An emptied script stays as an empty text under its key; it is
    // not removed.
    this.field().change({ ...this.scripts(), [key]: script });
  }
}
