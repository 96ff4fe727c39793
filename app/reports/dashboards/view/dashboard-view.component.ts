/*
 * Loads one dashboard with the list of device types and shows the layout of the chosen type, whose
 * widgets can be moved and saved. `#stored` holds the layouts as last read and `widgetsArray`
 * those on screen; they are the same array until something moves, and that is how unsaved moves
 * are noticed. Setting `#stored` resets `widgetsArray`, so moves have to be put back after it.
 * Saving first reads the dashboard again, to notice what changed meanwhile. Moves interrupted by
 * the end of a session are laid over the dashboard when it is loaded again.
 */
import { Component, computed, effect, inject, linkedSignal, resource, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import type { Event } from '../../../../domain/events/event.ts';
import {
  areOvertaken,
  type Dashboard,
  eventOf,
  positionOf,
  type DashboardWidget,
  withMoved,
} from '../../../../domain/reports/dashboards/dashboard.ts';
import { groupFor } from '../../../../domain/reports/dashboards/device-groups.ts';
import { CHANGED_MEANWHILE } from '../../../../domain/records/rules.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { storedObject } from '../../../core/local-storage.ts';
import { Dialogs } from '../../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../../core/logger.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { Screen } from '../../../core/screen.ts';
import { ButtonComponent } from '../../../framework/controls/button.component.ts';
import { InterruptedInput } from '../../../core/navigation/interrupted-input.ts';
import { UnsavedInput } from '../../../core/navigation/unsaved-input.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { wallZoom } from '../../../framework/widget-grid/wall-zoom.ts';
import { RecordUnreadComponent } from '../../../framework/views/record-unread.component.ts';
import { DashboardService } from '../dashboard-service.ts';
import { DeviceTabsComponent } from '../device-tabs.component.ts';
import { LiveBoard } from '../live/live-board.ts';
import { WidgetBoardComponent } from './widget-board.component.ts';

/** In pixels: the room that a full screen leaves around the board, and for its name. */
const [WALL_EDGES, WALL_TITLE] = [64, 56];

/** The widgets that were moved when the session ended, and all as they were stored. */
interface InterruptedMoves {
  /**
   * Kept in their groups, as `#moved` gives them.
   */
  readonly moved: Dashboard['widgets'];
  readonly stored: Dashboard['widgets'];
}

/** A dashboard on its grid: to look at, to arrange, or as the board of a live event. */
@Component({
  selector: 'app-dashboard-view',
  imports: [
    ButtonComponent,
    DeviceTabsComponent,
    PageheaderComponent,
    RecordUnreadComponent,
    TranslatePipe,
    WidgetBoardComponent,
  ],
  providers: [LiveBoard],
  templateUrl: './dashboard-view.component.html',
  styleUrl: './dashboard-view.component.scss',
})
export class DashboardViewComponent {
  readonly #route = inject(ActivatedRoute);
  readonly #dashboards = inject(DashboardService);
  readonly #configuration = inject(ConfigurationService);
  readonly #notices = inject(UiUtilsService);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);
  readonly #dialogs = inject(Dialogs);
  readonly #screen = inject(Screen);
  readonly #interrupted = inject(InterruptedInput);
  readonly #params = toSignal(this.#route.params, { requireSync: true });
  readonly #id = computed(() => Number(this.#params()['id']));

  protected readonly opening = this.#route.snapshot.data['opening'] as 'arrange' | 'preview';
  protected readonly mayFillScreen = document.fullscreenEnabled;
  protected readonly loaded = resource({
    params: this.#id,
    loader: async ({ params: id }) => {
      const [dashboard, deviceTypes] = await Promise.all([
        this.#dashboards.get(id),
        this.#configuration.lookupOptions('WIDGET_TYPES'),
      ]);
      return { dashboard, deviceTypes };
    },
  });
  protected readonly editObj = computed(() => (this.loaded.hasValue() ? this.loaded.value().dashboard : undefined));
  protected readonly deviceTypes = computed(() => (this.loaded.hasValue() ? this.loaded.value().deviceTypes : []));
  readonly #stored = linkedSignal(() => this.editObj()?.widgets ?? []);
  /**
   * Starts as the very array of `#stored` and returns to it whenever that gets a new one.
   */
  protected readonly widgetsArray = linkedSignal(this.#stored);
  /** At first a phone's or a tablet's own layout, else the first that the dashboard has. */
  protected readonly printvalue = linkedSignal((): string | undefined => {
    const names = this.deviceTypes().map(({ lookup_name }) => lookup_name);
    // Untracked, so that resizing the window doesn't switch the layout somebody is looking at.
    const preferred = untracked(() =>
      this.#screen.isMobileWindow() ? ['MOBILE'] : this.#screen.phoneFrame() ? ['TAB'] : [],
    );
    // If TAB is preferred but the dashboard has no group for it, the names are tried in their
    // order. If none has a group, the first name stands and there are no widgets to show.
    return [...preferred, ...names].find((name) => groupFor(this.editObj()?.widgets, name)) ?? names[0];
  });
  protected readonly widgetsData = computed(() => groupFor(this.widgetsArray(), this.printvalue())?.widgets ?? []);
  protected readonly editEnable = signal(false);
  protected readonly zoom = signal(1);
  protected readonly isSaving = signal(false);
  protected readonly event = computed(() => {
    const dashboard = this.editObj();
    const iot_event_id = dashboard && eventOf(dashboard);
    const opened = storedObject<Event>(storageKeysEnum.EVENT_INFO);
    // The name comes from the event stored in the browser, and only if that is this dashboard's
    // event; otherwise the id goes without a name.
    const iot_event_name = opened?._id === iot_event_id ? opened?.event_name : undefined;
    return iot_event_id ? { iot_event_id, iot_event_name } : undefined;
  });
  protected readonly titles = computed(() => [
    { key: 'COMMON_PAGE_TITLES.DASHBOARD', value: this.editObj()?.dashboard_name },
  ]);

  constructor() {
    const board = inject(LiveBoard);
    inject(UnsavedInput).watch(() => this.#isMoved());
    this.#interrupted.watch(() => {
      const moves: InterruptedMoves = { moved: this.#moved(), stored: this.#stored() };
      return this.#isMoved() ? [this.#inputKey(), moves] : undefined;
    });
    effect(() => {
      // Meant to run when a dashboard is loaded; without `untracked`, the signals that
      // `#moveAgain` reads would set it off too.
      if (this.editObj()) untracked(() => this.#moveAgain());
    });
    effect(() => {
      const [dashboard, event] = [this.editObj(), this.event()];
      if (dashboard) untracked(() => board.start({ enterprise: dashboard.enterprise, event }));
    });
  }

  protected itemChange(item: DashboardWidget): void {
    // A moved widget gets a new object and the others keep theirs, which is what `#moved` goes by.
    const moved = (one: DashboardWidget) => (one.widget_id === item.widget_id ? { ...one, ...positionOf(item) } : one);
    // Only the group of the device type on screen is touched, so the same widget keeps its place
    // on other devices.
    this.widgetsArray.update((groups) =>
      groups.map((group) =>
        group.device_type.lookup_name === this.printvalue() ? { ...group, widgets: group.widgets.map(moved) } : group,
      ),
    );
  }

  /** On a wall the board grows until it fills the screen, to be read from afar. */
  protected fit(wall: HTMLElement): void {
    if (document.fullscreenElement !== wall) return;
    const room = { width: innerWidth - WALL_EDGES, height: innerHeight - WALL_EDGES };
    // Never below 1, so a board larger than the screen isn't shrunk.
    this.zoom.set(Math.max(1, wallZoom(wall, room, WALL_TITLE)));
  }

  #isMoved(): boolean {
    // Compares the arrays, not the places: a widget dragged away and back still counts as moved.
    return this.widgetsArray() !== this.#stored();
  }

  /**
   * The id keeps the moves of one dashboard from landing on another.
   */
  readonly #inputKey = () => `widgets of dashboard ${this.#id()}`;
  #moveAgain(): void {
    const found = this.#interrupted.find<InterruptedMoves>(this.#inputKey());
    if (!found) return;
    this.#interrupted.forget(this.#inputKey());
    this.widgetsArray.set(withMoved(this.#stored(), found.moved));
    this.editEnable.set(true);
    if (areOvertaken(found.moved, found.stored, this.#stored())) this.#notices.displayWarningMessage(CHANGED_MEANWHILE);
  }

  protected async cancel(): Promise<void> {
    if (this.#isMoved() && !(await this.#dialogs.mayDrop())) return;
    // Setting the stored array itself, not a copy, is what makes `#isMoved` false again.
    this.widgetsArray.set(this.#stored());
    this.editEnable.set(false);
  }

  /** The others stay where somebody else may have put them meanwhile. */
  #moved(): Dashboard['widgets'] {
    // Holds the stored objects, not their ids: a widget missing from the set has been replaced
    // since, as `itemChange` does. Groups stay in the result even when none of their widgets
    // moved.
    const stored = new Set(this.#stored().flatMap(({ widgets }) => widgets));
    return this.widgetsArray().map((group) => ({ ...group, widgets: group.widgets.filter((one) => !stored.has(one)) }));
  }

  protected async save(): Promise<void> {
    this.isSaving.set(true);
    try {
      // The moves are gathered before the wait, since the left element is evaluated first; then
      // the dashboard is read as it is now.
      const [moved, { widgets }] = [this.#moved(), await this.#dashboards.get(this.#id())];
      if (areOvertaken(moved, this.#stored(), widgets)) {
        // Nothing is saved in this case: the fresh layouts become the stored ones, the moves are
        // laid over them, and saving again compares with these. `#stored` has to be set first, as
        // it resets `widgetsArray`.
        this.#stored.set(widgets);
        this.widgetsArray.set(withMoved(widgets, moved));
        this.#notices.displayWarningMessage(CHANGED_MEANWHILE);
      } else {
        // Taking over the reply also resets `widgetsArray`, so nothing counts as moved any more.
        this.#stored.set((await this.#dashboards.arrange(this.#id(), moved)).widgets);
        this.#notices.displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT');
        this.editEnable.set(false);
      }
    } catch (error) {
      // The moves and the editing mode stay, so saving can be tried again.
      this.#logger.setLoggerError('DashboardViewComponent', 'save', error);
      this.#refusals.show(error);
    }
    this.isSaving.set(false);
  }
}
