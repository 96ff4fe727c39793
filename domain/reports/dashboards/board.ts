import type { EnterpriseRef } from '../../records/references.ts';
import type { DashboardWidget } from './dashboard.ts';

export interface BoardWidget extends DashboardWidget {
  widget_html: string;
  /** The `lookup_name`. */
  widget_theme: string;
}

/** A dashboard as one kind of device shows it, with all that it takes to draw it at once. */
export interface Board {
  _id: number;
  enterprise: EnterpriseRef;
  dashboard_name: string;
  widgets: BoardWidget[];
}
