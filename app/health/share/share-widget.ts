import { inject, Injectable } from '@angular/core';
import { filledShareMarkup, shareParameters, type ShareTexts } from '../../../domain/health/share-widget.ts';
import { Screen } from '../../core/screen.ts';
import { DashboardService } from '../../reports/index.ts';

const WIDGET_NAME = 'share';
/** The dashboard on which the widget has its parameters. */
const BOARD = 'Lumora';

/** The markup that an enterprise adds to its share card. */
@Injectable({ providedIn: 'root' })
export class ShareWidget {
  readonly #dashboards = inject(DashboardService);
  readonly #screen = inject(Screen);

  /** Filled from the widget's own query; nothing when the enterprise has no such widget. */
  async markup(enterpriseId: number, texts: Omit<ShareTexts, 'vantroEnergy' | 'heartrate'>): Promise<string> {
    const options = await this.#dashboards.getwidgetdropData(enterpriseId);
    const changewidget = options.find(({ widget_name }) => widget_name === WIDGET_NAME)?.ID;
    if (!changewidget) return '';
    const device = this.#screen.isMobileWindow() ? 'mobile' : 'web';
    const board = await this.#dashboards.getBoard(enterpriseId, BOARD, device);
    const parameters = shareParameters(board, enterpriseId);
    const results = await this.#dashboards.getWidgetResponse(changewidget, parameters, device, enterpriseId);
    const [heartrate, vantroEnergy] = results.flatMap(({ value: [row = {}] }) => Object.values(row));
    return filledShareMarkup(results[0]?.widget_html ?? '', {
      ...texts,
      heartrate: heartrate ?? 0,
      vantroEnergy: vantroEnergy ?? 0,
    });
  }
}
