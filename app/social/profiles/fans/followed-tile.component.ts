/*
 * Draws one followed person or team as a tile with a picture, a name and, where there is one, a
 * short name. Whether the entry carries an open function decides if the tile can be pressed.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, input } from '@angular/core';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import type { ShownEntry } from './following.ts';

/**
 * The face is a single template that is placed in either a button or a plain div, so both look the
 * same. An entry that leads nowhere gets no button, and so takes no keyboard focus.
 */
@Component({
  selector: 'app-followed-tile',
  imports: [AvatarComponent, NgTemplateOutlet],
  template: `
    @if (entry().open; as open) {
      <button class="tile" type="button" (click)="open()"><ng-container [ngTemplateOutlet]="face" /></button>
    } @else {
      <div class="tile"><ng-container [ngTemplateOutlet]="face" /></div>
    }
    <ng-template #face>
      <app-avatar [picture]="entry().imageDisplay" [name]="entry().name" />
      <b>{{ entry().name }}</b>
      @if (entry().shortName) {
        <span>{{ entry().shortName }}</span>
      }
    </ng-template>
  `,
  styles: `
    .tile {
      display: grid;
      gap: 2px;
      justify-items: center;
      box-sizing: border-box;
      width: 100%;
      padding: 8px 4px;
      border: 0;
      border-radius: var(--radius);
      background: none;
      color: inherit;
      font: inherit;
      font-size: 0.8125rem;
      text-align: center;
      overflow-wrap: anywhere;
      outline-offset: -2px;
    }
    button:hover {
      background: var(--quiet-color);
      cursor: pointer;
    }
    app-avatar {
      width: 72px;
      margin-bottom: 6px;
      font-size: 1.375rem;
    }
    b {
      font-weight: 600;
    }
    span {
      color: var(--muted-text-color);
    }
  `,
})
export class FollowedTileComponent {
  /**
   * Made by Following, which leaves out open when no page can be reached; the tile itself knows
   * nothing about routes.
   */
  readonly entry = input.required<ShownEntry>();
}
