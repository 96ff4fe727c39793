import { afterRenderEffect, Component, computed, DestroyRef, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DropPanelComponent } from '../header/drop-panel.component.ts';
import { MenuLinkDirective } from './menu-link.ts';
import { MenuState } from './menu-state.ts';
import { WaysBackComponent } from './ways-back.component.ts';

/** The menus in the bar of wide windows. What does not fit is found under "More". */
@Component({
  selector: 'app-top-menu-web',
  imports: [DropPanelComponent, MenuLinkDirective, TranslatePipe, WaysBackComponent],
  templateUrl: './top-menu-web.component.html',
  styleUrl: './top-menu-web.component.scss',
})
export class TopMenuWebComponent {
  protected readonly state = inject(MenuState);
  protected readonly currentMenu = computed(() => this.state.inSidebar()?.menu._id);
  protected readonly row = viewChild.required<ElementRef<HTMLElement>>('row');
  /** How many menus the first line holds; the others have slipped to the lines below, which are cut off. */
  protected readonly fitting = signal(Number.MAX_SAFE_INTEGER);
  protected readonly displayTopMenuMoreArry = computed(() => this.state.drawers().slice(this.fitting()));

  constructor() {
    const watch = new ResizeObserver(() => this.#measure());
    afterRenderEffect(() => {
      this.state.drawers();
      watch.observe(this.row().nativeElement);
      this.#measure();
    });
    inject(DestroyRef).onDestroy(() => watch.disconnect());
  }

  #measure(): void {
    const items = [...this.row().nativeElement.children] as HTMLElement[];
    const below = items.findIndex((item) => item.offsetTop > items[0]!.offsetTop);
    this.fitting.set(below < 0 ? items.length : below);
  }
}
