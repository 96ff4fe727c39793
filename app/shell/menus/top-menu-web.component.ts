import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { DropPanelComponent } from '../header/drop-panel.component.ts';
import { MenuLinkDirective } from './menu-link.ts';
import { MenuState } from './menu-state.ts';
import { TopMenuEntriesComponent } from './top-menu-entries.component.ts';
import { HomeNavigation } from './home-navigation.ts';
import { BackLinksComponent } from './back-links.component.ts';

/** The room kept for the last item of the bar, in pixels. */
const MORE_WIDTH = 96;
const WAY_BACK_WIDTH = 280;

/** The menus in the bar of wide windows. What does not fit is found under "More". */
@Component({
  selector: 'app-top-menu-web',
  imports: [
    DropPanelComponent,
    ImageTransformPipe,
    MenuLinkDirective,
    NgTemplateOutlet,
    TopMenuEntriesComponent,
    TranslatePipe,
    BackLinksComponent,
  ],
  templateUrl: './top-menu-web.component.html',
  styleUrl: './top-menu-web.component.scss',
})
export class TopMenuWebComponent {
  protected readonly state = inject(MenuState);
  protected readonly homeNavigation = inject(HomeNavigation);
  protected readonly backGroundImageDisplay = `url("${inject(EnterpriseLook).getBackGroundImage()}")`;
  protected readonly currentMenu = computed(() => this.state.inSidebar()?.menu._id);
  protected readonly row = viewChild.required<ElementRef<HTMLElement>>('row');
  /** How many menus the bar holds. The others stay in the row, hidden, so that they can be measured. */
  protected readonly fitting = signal(Number.MAX_SAFE_INTEGER);
  protected readonly displayTopMenuMoreArry = computed(() => this.state.drawers().slice(this.fitting()));

  constructor() {
    const watch = new ResizeObserver(() => this.#measure());
    afterRenderEffect(() => {
      this.state.drawers();
      const row = this.row().nativeElement;
      for (const element of [row.parentElement!, ...row.children]) watch.observe(element);
      this.#measure();
    });
    inject(DestroyRef).onDestroy(() => watch.disconnect());
  }

  /** Measured against the whole bar, so that the result does not depend on which trailing item shows just now. */
  #measure(): void {
    const row = this.row().nativeElement;
    const widths = [...row.children].map((item) => item.getBoundingClientRect().width);
    const countWithin = (room: number) => widths.filter((width) => (room -= width) >= 0).length;
    const bar = row.parentElement!.clientWidth;
    const allFit =
      countWithin(bar - (this.homeNavigation.isDemoEnterprisesEnabled ? WAY_BACK_WIDTH : 0)) === widths.length;
    this.fitting.set(allFit ? widths.length : Math.min(widths.length - 1, countWithin(bar - MORE_WIDTH)));
  }
}
