/*
 * Shows the child enterprises in a slider that scrolls natively, and opens the one that is chosen.
 * The window width gives the number of slides per view, the scroll position gives the number
 * already passed, and sliderState turns both into what the navigation needs. Buttons only scroll;
 * the position is always measured from the element, so scrolling by hand and by button end in the
 * same state.
 */
import { Component, computed, type ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { SharedService } from '../../../core/shared-service.ts';
import { type EnterpriseToEnter, getSwithEnterpriseInputData } from '../../../core/tenants/switch-data.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { slidesPerView, sliderState } from './child-slider.ts';

/** An enterprise below this one, as pick lists give it. */
export interface ChildEnterprise extends EnterpriseToEnter {
  readonly enterprise_icon_file_path?: string;
  readonly enterprise_icon?: string;
}

/** The enterprises below this one, side by side, and the way in for others. */
@Component({
  selector: 'app-child-enterprises',
  imports: [AvatarComponent, MatButtonModule, RouterLink, TranslatePipe],
  templateUrl: './child-enterprises.component.html',
  styleUrl: './child-enterprises.component.scss',
  host: { '(window:resize)': 'initializeComponent()', '[style.--per-view]': 'slidesPerViewList()' },
})
export class ChildEnterprisesComponent {
  readonly #shared = inject(SharedService);
  readonly #rights = inject(RightsService);
  readonly #router = inject(Router);
  protected readonly slider = viewChild<ElementRef<HTMLElement>>('slider');

  readonly childEnterprisesList = input.required<readonly ChildEnterprise[]>();
  /** With more of them, the slider ends with a way to see all. */
  readonly most = input.required<number>();

  protected readonly showsAll = signal(false);
  /**
   * Measured on creation and again on each resize. The host passes it to the stylesheet as
   * --per-view.
   */
  protected readonly slidesPerViewList = signal(slidesPerView(innerWidth));
  /**
   * How many slides lie before the first visible one. Only checkIfNavDisabled changes it.
   */
  readonly #passed = signal(0);
  protected readonly hasMore = computed(() => this.childEnterprisesList().length > this.most());
  /**
   * The way to see all counts as one more slide. With 8 children, most at 6, 3 per view and 2
   * passed, the call is sliderState(9, 3, 5), where 5 is the last slide in view.
   */
  protected readonly sliderObj = computed(() => {
    const perView = this.slidesPerViewList() ?? 1;
    return sliderState(
      this.childEnterprisesList().length + (this.hasMore() ? 1 : 0),
      perView,
      perView + this.#passed(),
    );
  });

  protected initializeComponent(): void {
    this.slidesPerViewList.set(slidesPerView(innerWidth));
    this.checkIfNavDisabled();
  }

  /** The slides may also have been moved by hand. */
  protected checkIfNavDisabled(): void {
    const slider = this.slider()?.nativeElement;
    const slide = slider?.firstElementChild?.clientWidth;
    // The absolute value covers right-to-left pages, where scrollLeft is negative: -620 with
    // slides 300 wide gives 2. Without a slide, or with a width of 0, the former value stays,
    // which also avoids dividing by zero.
    if (slider && slide) this.#passed.set(Math.round(Math.abs(slider.scrollLeft) / slide));
  }

  protected move(steps: number): void {
    const slider = this.slider()?.nativeElement;
    // Negative steps go back. A target before the first or after the last slide does not exist, so
    // nothing happens. The 'nearest' block setting avoids needless vertical scrolling of the page.
    slider?.children[this.#passed() + steps]?.scrollIntoView({ block: 'nearest', inline: 'start', behavior: 'smooth' });
  }

  /** Members switch to the enterprise; guests enter it as its guests. */
  protected open(child: ChildEnterprise): void {
    // validateAccess is true for guests, who go to a route with the child's id. For members the
    // switch data arrives as JSON text and is parsed before it is emitted.
    if (this.#rights.validateAccess()) void this.#router.navigateByUrl(`/demoenterprises/${child._id}`);
    else this.#shared.emitSwitchEnterprise(JSON.parse(getSwithEnterpriseInputData(child)));
  }
}
