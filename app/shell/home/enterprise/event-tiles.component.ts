import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import type { EventTile } from './event-tile.ts';

@Component({
  selector: 'app-event-tiles',
  imports: [RouterLink, TranslatePipe],
  template: `
    <h2>{{ 'HOME.EVENTS' | translate }}</h2>
    @if (events().length) {
      <ul class="strip">
        @for (event of events(); track event.id) {
          <li>
            @if (event.image) {
              <img [src]="event.image" alt="" loading="lazy" />
            }
            <div>
              @if (areOpen()) {
                <a [id]="'event_name' + event.id" [routerLink]="'/' + event.url">{{ event.title }}</a>
              } @else {
                <strong>{{ event.title }}</strong>
              }
              <span>{{ event.start }} - {{ event.end }}</span>
            </div>
          </li>
        }
      </ul>
    } @else {
      <p>{{ 'HOME.NO_EVENTS' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      align-content: start;
    }
    h2 {
      font-size: 1.125rem;
    }
    ul {
      display: grid;
      grid-auto-flow: column;
      grid-auto-columns: min(78%, 280px);
      gap: 12px;
      margin: 0;
      padding: 2px;
      overflow-x: auto;
      overscroll-behavior-x: contain;
      scroll-snap-type: x proximity;
      scrollbar-width: thin;
      list-style: none;
    }
    li {
      position: relative;
      display: grid;
      align-items: end;
      min-height: 176px;
      scroll-snap-align: start;
      overflow: hidden;
      border-radius: 12px;
      background: #333;
    }
    img {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
    div {
      position: relative;
      display: grid;
      gap: 4px;
      padding: 36px 16px 12px;
      background: linear-gradient(transparent, rgb(0 0 0 / 64%) 36px);
      color: #fff;
    }
    a,
    strong {
      color: inherit;
      font-weight: 600;
      text-decoration: none;
    }
    a::after {
      content: '';
      position: absolute;
      inset: -200px 0 0;
    }
    a:hover {
      text-decoration: underline;
    }
    li:focus-within {
      outline: 2px solid var(--accent-text-color);
      outline-offset: 2px;
    }
    span {
      font-size: 0.8125rem;
    }
    p {
      color: var(--muted-text-color);
    }
  `,
})
export class EventTilesComponent {
  readonly events = input.required<readonly EventTile[]>();
  /** Events have pages of their own. */
  readonly areOpen = input(false);
}
