/*
 * Draws a Material tab strip from a list of titles and reports a newly selected tab by its title,
 * leaving the content to the parent.
 */
import { Component, input, output } from '@angular/core';
import { MatTabsModule } from '@angular/material/tabs';

/** A strip of tabs without content of its own. */
@Component({
  selector: 'app-tabgroup',
  imports: [MatTabsModule],
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
  template: `
    <mat-tab-group
      mat-stretch-tabs="false"
      mat-align-tabs="start"
      animationDuration="0ms"
      [selectedIndex]="selected()"
      (selectedTabChange)="valueChange.emit($event.tab.textLabel)"
    >
      @for (title of displayTabTitleData(); track title) {
        <mat-tab [label]="title" />
      }
    </mat-tab-group>
  `,
})
export class TabGroupComponent {
  /**
   * The titles must differ, being both the keys of the loop and the value reported.
   */
  readonly displayTabTitleData = input.required<readonly string[]>();
  /**
   * Material reports a change made through this input as well, so valueChange can also fire
   * without a click.
   */
  readonly selected = input(0);
  /** The title of the chosen tab. */
  readonly valueChange = output<string>();
}
